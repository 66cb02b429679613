/**
 * Formats by which systems and their helpers know what is not for their lists of copied things, nor for the person's
 * other computers. Password managers add them to a password.
 */
const formats: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  win32: [
    'ExcludeClipboardContentFromMonitorProcessing',
    'CanIncludeInClipboardHistory',
    'CanUploadToCloudClipboard',
  ],
  darwin: ['org.nspasteboard.ConcealedType', 'org.nspasteboard.TransientType'],
}

/** The marks as types of the clipboard. */
export const marksOf = (platform: NodeJS.Platform): readonly string[] =>
  (formats[platform] ?? []).map((format) => `electron application/osclipboard;format="${format}"`)

/** Windows reads a number in two of them, and 0 means no. For the others it is enough that they are there. */
export const withMarks = <Content extends object>(content: Content, marks: readonly string[]) => ({
  ...content,
  ...Object.fromEntries(marks.map((mark) => [mark, new Blob([new Uint8Array(4)])])),
})

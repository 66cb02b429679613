import { mergeAttachments, type PanelAttachment, toPanelAttachment } from '#renderer/context'
import type { ChosenPath } from '#shared/ipc'

type Change = (next: (before: readonly PanelAttachment[]) => readonly PanelAttachment[]) => void

/** How a list of files and folders is changed, wherever it is kept. */
export const attachmentActions = (change: Change) => ({
  add: (paths: readonly ChosenPath[]) => {
    const added = paths.map(({ path, isFolder }) => toPanelAttachment(path, isFolder ? 'folder' : 'file'))
    change((before) => mergeAttachments(before, added))
  },
  remove: (path: string) => change((before) => before.filter((attachment) => attachment.path !== path)),
  removeAll: () => change(() => []),
})

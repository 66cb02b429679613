/** A text in one line, with one blank wherever it had several, or a line break. */
export const inOneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()

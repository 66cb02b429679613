const END = '----- END -----'

/**
 * A text between marks, so that the model doesn't take it for somebody's words. Whatever stood behind a mark in the
 * text itself would pass for such words.
 */
export const quoted = (title: string, text: string): string =>
  `----- ${title} -----\n${text.replaceAll(END, END.toLowerCase())}\n${END}`

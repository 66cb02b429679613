/** Writes a text's line breaks as its file does: the model writes each in one character, also where that has two. */
export const lineBreaksOf = (file: string): ((text: string) => string) => {
  const hasTwo = file.includes('\r\n') && !/(?<!\r)\n/.test(file)
  return (text) => (hasTwo ? text.replace(/\r?\n/g, '\r\n') : text)
}

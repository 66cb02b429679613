/** Reads lines such as "name: words", which may go on in the indented lines below them. */
export const readTable = (table: string): [name: string, words: string][] =>
  table
    .trim()
    .split(/\n(?! )/)
    .map((entry) => {
      const [name = '', words = ''] = entry.split(/:\s+/)
      return [name, words.replace(/\s+/g, ' ')]
    })

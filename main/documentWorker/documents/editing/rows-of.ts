import { splitRow } from '../markdown/index.ts'
import { TooComplexError } from './too-complex.ts'

/** The texts of rows that come into a table with so many columns. The line below its header is none. */
export const rowsOf = (markdown: string, columns: number): readonly (readonly string[])[] =>
  markdown
    .split('\n')
    .filter((line) => !/^[\s|:-]+$/.test(line) || !line.includes('-'))
    .map((line) => {
      const texts = splitRow(line)
      if (texts.length !== columns) throw new TooComplexError('a table whose columns would change')
      return texts
    })

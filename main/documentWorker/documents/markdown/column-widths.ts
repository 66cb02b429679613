import { largestOf } from '#shared/lib'
import { inlineText, parseInlines } from './inlines.ts'
import { isNumber } from './numeric-columns.ts'
import type { MarkdownBlock } from './parse-markdown.ts'
import { textWidth } from './text-width.ts'

/** Between the texts of neighbours. */
const GAP = 4
/** Longer words, such as addresses, are broken rather than kept whole. */
const LONGEST_WORD = 24
const LONGEST_TEXT = 60
/** Smaller letters are hard to read. */
const SMALLEST = 0.55

const sum = (numbers: readonly number[]): number => numbers.reduce((total, number) => total + number, 0)

export interface ColumnWidths {
  /** Which part of the table's width each column gets. */
  readonly shares: readonly number[]
  /** How much smaller than usual the letters are to be, so that words stay whole: at most 1. */
  readonly scale: number
}

/** Shares out the width of a table, which has room for so many letters, so that words, dates and numbers stay whole. */
export const columnWidths = (rows: readonly (readonly string[])[], room: number): ColumnWidths => {
  const count = Math.max(1, largestOf(rows.map((row) => row.length)))
  const columns = Array.from({ length: count }, (_, column) => {
    const texts = rows.map((row) => inlineText(parseInlines(row[column] ?? '')))
    const longest = (some: readonly string[], most: number) =>
      GAP + some.reduce((width, text) => Math.min(most, Math.max(width, textWidth(text))), 1)
    return {
      word: longest(
        texts.flatMap((text) => (isNumber(text) ? text : text.split(/\s+/))),
        LONGEST_WORD,
      ),
      text: longest(texts, LONGEST_TEXT),
    }
  })
  const words = columns.map(({ word }) => word)
  const wishes = columns.map(({ word, text }) => text - word)
  const left = Math.max(0, room - sum(words))
  const granted = sum(wishes) > left ? left / sum(wishes) : 1
  const widths = words.map((word, column) => word + granted * (wishes[column] ?? 0))
  return {
    shares: widths.map((width) => width / sum(widths)),
    scale: Math.min(1, Math.max(SMALLEST, room / sum(words))),
  }
}

/** As many letters stand beside one another on an upright page. */
export const LETTERS_IN_LINE = 84
/** With smaller ones a table is better read on a page that lies on its side. */
const SMALL = 0.8

export const needsWidePage = (blocks: readonly MarkdownBlock[]): boolean =>
  blocks.some(
    (block) =>
      block.type === 'table' && columnWidths([block.headers, ...block.rows], LETTERS_IN_LINE).scale < SMALL,
  )

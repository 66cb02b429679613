import { inlineText, parseInlines } from './inlines.ts'

const number = /^[+\-−]?\s?(?:[$€£¥₹]|[A-Z]{3})?\s?[+\-−]?\d[\d.,'\s]*\s?(?:%|[$€£¥₹]|[A-Z]{3})?$/u

/** Whether a text is nothing but a number, also with what it counts. */
export const isNumber = (text: string): boolean => number.test(text)

/** Which columns of a table hold only numbers: those are easier to compare with their ends below one another. */
export const numericColumns = (rows: readonly (readonly string[])[], count: number): boolean[] =>
  Array.from({ length: count }, (_, column) => {
    const texts = rows.map((row) => inlineText(parseInlines(row[column] ?? '')).trim()).filter(Boolean)
    return texts.length > 0 && texts.every((text) => number.test(text))
  })

import { TextUnit } from './native-module.ts'

/** A picture or a link inside a text is an element of its own, and only its place stands in the text. */
export const withoutEmbedded = (text: string, instead = ''): string => text.replace(/\ufffc/g, instead)

/** From the first character to the one behind the last. */
export interface Span {
  readonly start: number
  readonly end: number
}

/** Every place where the text stands, in any letter case. Positions count characters, not code units. */
export const findSpans = (text: string, wanted: string): readonly Span[] => {
  if (!wanted) return []
  const inLowerCase = [...text].map((character) => character.toLowerCase())
  const pattern = [...wanted].map((character) => character.toLowerCase())
  const spans: Span[] = []
  for (let start = 0; start + pattern.length <= inLowerCase.length; start++)
    if (pattern.every((character, at) => inLowerCase[start + at] === character)) {
      spans.push({ start, end: start + pattern.length })
      start += pattern.length - 1
    }
  return spans
}

/** Where a unit ends, looking at one character. Larger units than a paragraph hold the whole text. */
const borders: Partial<Record<TextUnit, RegExp>> = {
  [TextUnit.Word]: /\s/,
  [TextUnit.Line]: /\n/,
  [TextUnit.Paragraph]: /\n/,
}

export const enclosingText = (text: string, { start, end }: Span, unit: TextUnit | undefined): string => {
  const characters = [...text]
  if (unit === undefined || unit === TextUnit.Character) return characters.slice(start, end).join('')
  const border = borders[unit]
  if (!border) return text
  let [from, to] = [start, end]
  while (from > 0 && !border.test(characters[from - 1] ?? '')) from--
  while (to < characters.length && !border.test(characters[to] ?? '')) to++
  return characters.slice(from, to).join('')
}

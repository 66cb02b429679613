import { changeXml } from '../../packages/index.ts'
import type { Found } from './find-text.ts'
import { changedWords, type TextChange } from './word-changes.ts'

/** One line of what is replaced: the words that differ, and the whole part from the first of them to the last. */
export interface LineChange {
  readonly words: readonly TextChange[]
  readonly whole: TextChange
}

/** Line by line where the lines are as many as before. */
export const changesOf = ({ text: before, placeOf }: Found, after: string): LineChange[] => {
  const [old, fresh] = [before.split('\n'), after.split('\n')]
  if (old.length !== fresh.length) {
    const whole = { ...placeOf(0, before.length), text: after }
    return [{ words: [whole], whole }]
  }
  let at = 0
  return old.flatMap((line, index) => {
    const from = at
    at += line.length + 1
    const words = changedWords(line, fresh[index] ?? '')
    const [first, last] = [words[0], words.at(-1)]
    if (!first || !last) return []
    const move = (change: TextChange) => ({
      ...placeOf(from + change.start, from + change.end),
      text: change.text,
    })
    const inside = words.map(({ start, end, text }) => ({
      start: start - first.start,
      end: end - first.start,
      xml: text,
    }))
    const text = changeXml(line.slice(first.start, last.end), inside)
    return [{ words: words.map(move), whole: move({ start: first.start, end: last.end, text }) }]
  })
}

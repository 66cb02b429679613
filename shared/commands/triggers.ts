import { editDistance } from '#shared/lib'

/** Spoken and written words are compared without signs, letter case and extra blanks. */
const normalise = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, ' ')
    .replace(/\s+/g, ' ')
    .trim()

/** A recogniser gets a letter or so wrong. */
const isClose = (one: string, other: string): boolean => {
  const length = Math.max(one.length, other.length)
  // In whole numbers, because 1 - 0.2 is less than 0.8 for a computer.
  return 5 * editDistance(one, other) <= length
}

const normalisedTriggers = (triggers: readonly string[]): string[] =>
  triggers.map(normalise).filter((trigger) => trigger !== '')

const begins = (text: string, trigger: string): boolean => text === trigger || text.startsWith(`${trigger} `)

/** Whether the text is one of the triggers, or one of them with something after it. */
export const startsWithCommandTrigger = (text: string, triggers: readonly string[]): boolean => {
  const spoken = normalise(text)
  return normalisedTriggers(triggers).some((trigger) => begins(spoken, trigger))
}

/** Whether the text is, more or less, one of the triggers; `allowPrefix` lets something follow it. */
export const matchesCommandTrigger = (
  text: string,
  triggers: readonly string[],
  { allowPrefix = false }: { readonly allowPrefix?: boolean } = {},
): boolean => {
  const spoken = normalise(text)
  if (!spoken) return false
  return normalisedTriggers(triggers).some(
    (trigger) => isClose(spoken, trigger) || (allowPrefix && begins(spoken, trigger)),
  )
}

/** Whether every word of a trigger was said, more or less, in whatever order. */
export const corroboratesCommandTrigger = (text: string, triggers: readonly string[]): boolean => {
  const spoken = normalise(text)
  if (!spoken) return false
  const words = spoken.split(' ')
  return normalisedTriggers(triggers).some((trigger) =>
    trigger.split(' ').every((wanted) => words.some((word) => isClose(word, wanted))),
  )
}

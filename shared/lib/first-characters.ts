/**
 * The beginning of a text, at most so long. No character falls apart: some take two places, and half of one
 * can't be read.
 */
export const firstCharacters = (text: string, count: number): string => {
  const next = text.charCodeAt(count)
  const isWithinCharacter = next >= 0xdc00 && next <= 0xdfff
  return text.slice(0, isWithinCharacter && count > 1 ? count - 1 : count)
}

/** The text, or so many characters of it with an ellipsis. */
export const cutShort = (text: string, count: number): string =>
  text.length > count ? `${firstCharacters(text, count)}…` : text

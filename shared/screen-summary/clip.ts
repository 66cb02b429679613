/** Only up to the last ">", so that a text full of "<" is read once and not again from each of them. */
const withoutTags = (text: string): string => {
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]*>/g, '') + text.slice(end)
}

/** Cleans a text of the screen and shortens it to so many characters. */
export const clip = (text: string, length: number): string => {
  const clean = withoutTags(text)
    .replace(/\s+/g, ' ')
    .replace(/(?: ?,){2,}/g, ',')
    .replace(/[ ,]+$/, '')
    .trim()
  if (clean.length <= length) return clean
  // Half a character would be shown as a broken one.
  return `${clean.slice(0, Math.max(0, length - 1)).replace(/[\ud800-\udbff]$/, '')}…`
}

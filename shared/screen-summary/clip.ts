/** Only up to the last ">", so that a text full of "<" is read once and not again from each of them. */
const withoutTags = (text: string): string => {
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]*>/g, '') + text.slice(end)
}

/** A text of the screen in one line, without what people don't see of it. */
export const clean = (text: string): string =>
  withoutTags(text)
    .replace(/\s+/g, ' ')
    .replace(/(?: ?,){2,}/g, ',')
    .replace(/[ ,]+$/, '')
    .trim()

/** The same, shortened to so many characters. */
export const clip = (text: string, length: number): string => {
  const line = clean(text)
  if (line.length <= length) return line
  // Half a character would be shown as a broken one.
  return `${line.slice(0, Math.max(0, length - 1)).replace(/[\ud800-\udbff]$/, '')}…`
}

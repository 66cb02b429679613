import { firstCharacters } from '#shared/lib'
import { type ContentLedgerItem, SOURCES_HEADER } from '#shared/workflow'

/** Several texts as one, each under its id. With a budget, in characters, all are cut to the same length. */
export const combineContentItems = (items: readonly ContentLedgerItem[], budget?: number): string => {
  const [first] = items
  if (first && items.length === 1) return first.text
  const header = [
    SOURCES_HEADER,
    ...items.map(({ id, label, url }) => `${id}. ${label}${url ? ` — ${url}` : ''}`),
  ].join('\n')
  const openings = items.map(({ id, label, url }) => `----- ${id}: ${label}${url ? ` (${url})` : ''} -----\n`)
  const endings = items.map(({ id }) => `\n[${id} truncated]`)
  const fixed = [...openings, ...endings].reduce(
    (sum, { length }) => sum + length,
    header.length + 2 * items.length,
  )
  const cap =
    budget !== undefined && budget > fixed
      ? Math.floor((budget - fixed) / items.length)
      : Number.POSITIVE_INFINITY
  const blocks = items.map(({ text }, index) => {
    const shown = text.length > cap ? `${firstCharacters(text, cap)}${endings[index]}` : text
    return `${openings[index]}${shown}`
  })
  return [header, ...blocks].join('\n\n')
}

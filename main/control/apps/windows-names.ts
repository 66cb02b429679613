const WIN_APP_ALIAS_MAPPINGS: Readonly<Record<string, string>> = {
  'microsoft word': 'Word',
  'microsoft outlook': 'Outlook',
  'microsoft excel': 'Excel',
}

export const winAliasOf = (name: string): string => {
  const key = name.toLowerCase()
  return Object.hasOwn(WIN_APP_ALIAS_MAPPINGS, key) ? (WIN_APP_ALIAS_MAPPINGS[key] ?? name) : name
}

const entities: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: '\u00a0',
}
const LAST_CODE_POINT = 0x10ffff

/** Windows gives some names as they stand in its own documents. */
export const decodeHtmlEntities = (text: string): string =>
  text.replace(/&(?:#x([\da-f]+)|#(\d+)|([a-z]+));/gi, (whole, hex, decimal, name) => {
    if (name) return Object.hasOwn(entities, name) ? (entities[name] ?? whole) : whole
    const code = hex ? Number.parseInt(hex, 16) : Number.parseInt(decimal, 10)
    return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : whole
  })

/** The name without signs that nobody says. */
export const cleanInstalledAppName = (name: string): string =>
  decodeHtmlEntities(name)
    .replace(/[_/\\]/g, ' ')
    .replace(/[^\p{L}\p{M}\p{N}\s\-'&.,:]/gu, '')
    .trim()

import { decodeHtmlEntities } from '#shared/lib'

const WIN_APP_ALIAS_MAPPINGS: Readonly<Record<string, string>> = {
  'microsoft word': 'Word',
  'microsoft outlook': 'Outlook',
  'microsoft excel': 'Excel',
}

export const winAliasOf = (name: string): string => {
  const key = name.toLowerCase()
  return Object.hasOwn(WIN_APP_ALIAS_MAPPINGS, key) ? (WIN_APP_ALIAS_MAPPINGS[key] ?? name) : name
}

/** The name without signs that nobody says. */
export const cleanInstalledAppName = (name: string): string =>
  decodeHtmlEntities(name)
    .replace(/[_/\\]/g, ' ')
    .replace(/[^\p{L}\p{M}\p{N}\s\-'&.,:]/gu, '')
    .trim()

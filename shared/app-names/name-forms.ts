import { stripAppExtension } from './strip-app-extension.ts'

const parenthesised = /\([^)]*\)/g
const separators = /[\s\-_.,:;'’&+()]+/g

const tokensOf = (text: string): ReadonlySet<string> =>
  new Set(
    text
      .toLowerCase()
      .split(/[\s\-()]+/)
      .filter((token) => token !== ''),
  )

/** The words of a name. What stands in parentheses counts only when there is nothing else. */
export const tokenSet = (name: string): ReadonlySet<string> => {
  const stripped = stripAppExtension(name)
  const tokens = tokensOf(stripped.replace(parenthesised, ' '))
  return tokens.size > 0 ? tokens : tokensOf(stripped)
}

/** The name in one piece, without everything that people leave out when they speak. */
export const looseKey = (name: string): string => {
  const stripped = stripAppExtension(name)
  const key = stripped.replace(parenthesised, '').replace(separators, '')
  return (key || stripped.replace(separators, '')).toLowerCase()
}

/** As above. "Word" and "Microsoft Word" are one program. */
export const closestKey = (name: string): string => looseKey(name).replace(/^microsoft/, '')

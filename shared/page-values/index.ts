import type { PageValues } from '#shared/ipc'

const ADDRESS = '--norvanta-page='
const VALUES = '--norvanta-values='

/**
 * What a window's start-up script finds among its arguments. Any program can read a command line, so no
 * secret may stand here. The page's address stands alone and in clear: a host that serves our scheme in
 * another way puts its own address in its place.
 */
export const toPageArguments = (pageAddress: string, values: PageValues): string[] => [
  `${ADDRESS}${pageAddress}`,
  `${VALUES}${encodeURIComponent(JSON.stringify(values))}`,
]

/** The values for the page at this address, or null for a page that isn't ours. */
export const readPageArguments = (args: readonly string[], address: string): PageValues | null => {
  const textAfter = (prefix: string) => args.find((arg) => arg.startsWith(prefix))?.slice(prefix.length)
  const ownAddress = textAfter(ADDRESS)
  const values = textAfter(VALUES)
  if (!ownAddress || !values || !address.startsWith(ownAddress)) return null
  return JSON.parse(decodeURIComponent(values))
}

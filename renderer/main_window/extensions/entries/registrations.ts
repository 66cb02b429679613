import type { DefaultTheme } from 'styled-components'
import type { ExtensionRegistration } from '#shared/cloud'

type Entry = ExtensionRegistration

/** The picture of an entry of the registry; another theme's is better than none. */
export const publishedIconUrl = (
  entry: Pick<Entry, 'iconUrl' | 'darkModeIconUrl'> | undefined,
  theme: DefaultTheme['mode'],
): string | undefined => {
  const [light, dark] = [entry?.iconUrl || undefined, entry?.darkModeIconUrl || undefined]
  return theme === 'dark' ? (dark ?? light) : (light ?? dark)
}

/** When an entry was last news, in milliseconds since 1970; 0 when nobody can tell. */
export const newestTimestamp = ({ publishedDate, modifiedDate, createdDate }: Entry): number =>
  Date.parse(publishedDate ?? modifiedDate ?? createdDate ?? '') || 0

const keyOf = (name: string) => name.trim().toLowerCase()

/** By these the registry's entries know whether they are installed. */
export const installedExtensionKeys = (
  installed: readonly { readonly name: string; readonly remoteId?: string }[],
): ReadonlySet<string> =>
  new Set(installed.flatMap(({ name, remoteId }) => [keyOf(name), ...(remoteId ? [remoteId] : [])]))

/** An equal name counts, too: two extensions of one name could not be told apart. */
export const isExtensionInstalled = (
  { id, name }: Pick<Entry, 'id' | 'name'>,
  keys: ReadonlySet<string>,
): boolean => keys.has(id) || keys.has(keyOf(name))

/** The query is trimmed and in lower case. */
export const registrationMatchesQuery = (
  { displayName, name, shortDescription, description }: Entry,
  query: string,
): boolean =>
  [displayName, name, shortDescription, description]
    .map((text) => text ?? '')
    .join(' ')
    .toLowerCase()
    .includes(query)

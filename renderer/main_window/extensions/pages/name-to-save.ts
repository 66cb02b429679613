import { slugifySkillName } from '#shared/extensions'

/** What takes the place of a name in a script without lowercase letters, such as Japanese. */
export type PlaceholderName = 'new-skill' | 'new-connector'

/**
 * The name under which a skill or a connector will be kept; empty when there is none yet. People say and write names
 * as they like: "Physio booking" becomes "physio-booking". Whoever writes no such letters keeps the name that it has,
 * or gets a placeholder, and can still save it.
 */
export const nameToSave = (
  { name }: { readonly name: string },
  kept: { readonly name: string } | undefined,
  placeholder: PlaceholderName,
): string => {
  if (name.trim() === kept?.name) return kept.name
  const written = slugifySkillName(name.replaceAll('.', ''))
  const isReadable = /\p{Ll}/u.test(written) || !/\p{L}/u.test(name)
  return isReadable ? written : (kept?.name ?? placeholder)
}

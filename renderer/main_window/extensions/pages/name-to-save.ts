import { slugifySkillName } from '#shared/extensions'

/**
 * The name under which a skill or a connector will be kept. People say and write names as they like: "Physio
 * booking" becomes "physio-booking".
 */
export const nameToSave = (draft: { readonly name: string }, kept?: { readonly name: string }): string =>
  draft.name.trim() === kept?.name ? kept.name : slugifySkillName(draft.name.replaceAll('.', ''))

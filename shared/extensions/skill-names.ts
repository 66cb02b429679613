import { firstCharacters } from '#shared/lib'

export const MAX_SKILL_NAME_LENGTH = 64
export const MAX_SKILL_DESCRIPTION_LENGTH = 1024

export type ValidationResult =
  | { readonly valid: true }
  /** For people. */
  | { readonly valid: false; readonly error: string }

export const invalid = (error: string): ValidationResult => ({ valid: false, error })

/** A skill's name is the name of its folder too, and what people type behind a slash. */
export const validateSkillName = (text: string | null | undefined): ValidationResult => {
  const name = text?.trim() ?? ''
  if (!name) return invalid('A name is required.')
  if (name.length > MAX_SKILL_NAME_LENGTH)
    return invalid(`Name must be ${MAX_SKILL_NAME_LENGTH} characters or fewer.`)
  if (/[A-Z]/.test(name)) return invalid('Use lowercase letters only.')
  if (/[^\p{Ll}\p{Nd}-]/u.test(name)) return invalid('Use lowercase letters, numbers, and hyphens only.')
  if (/^-|-$/.test(name)) return invalid('Name cannot start or end with a hyphen.')
  return name.includes('--') ? invalid('Name cannot contain consecutive hyphens.') : { valid: true }
}

export const validateSkillDescription = (text: string | null | undefined): ValidationResult => {
  const { length } = text?.trim() ?? ''
  if (length === 0) return invalid('A description is required so the assistant knows when to use this skill.')
  return length > MAX_SKILL_DESCRIPTION_LENGTH
    ? invalid(`Description must be ${MAX_SKILL_DESCRIPTION_LENGTH} characters or fewer.`)
    : { valid: true }
}

/** Makes a valid name of a free text; empty when nothing of it can stand in one. */
export const slugifySkillName = (text: string | null | undefined): string => {
  const name = (text ?? '')
    .toLowerCase()
    .replace(/[_\s]+/g, '-')
    .replace(/[^\p{Ll}\p{Nd}-]/gu, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '')
  return firstCharacters(name, MAX_SKILL_NAME_LENGTH).replace(/-$/, '')
}

/** Finds the name itself, or the same with the first number that nobody has. */
export const findFreeName = async (
  name: string,
  isFree: (candidate: string) => boolean | Promise<boolean>,
): Promise<string> => {
  for (let number = 1; ; number++) {
    const suffix = number === 1 ? '' : `-${number}`
    const candidate = name.slice(0, MAX_SKILL_NAME_LENGTH - suffix.length).replace(/-$/, '') + suffix
    if (await isFree(candidate)) return candidate
  }
}

import {
  DEFAULT_SKILL_ACTIVATION,
  type SkillCreateInput,
  type SkillMdContents,
  type SkillRemoteMeta,
  type SkillSummary,
  type SkillUpdate,
  type ValidationResult,
  validateSkillDescription,
  validateSkillName,
} from '#shared/extensions'
import { given } from '#shared/lib'
import { RefusedSkillError } from './refused-skill.ts'
import { skillTemplate } from './skill-template.ts'

const assertValid = (result: ValidationResult, problem: 'name' | 'description'): void => {
  if (!result.valid) throw new RefusedSkillError(problem, result.error)
}
export const checkName = (name: string): void => assertValid(validateSkillName(name), 'name')
export const checkDescription = (description: string): void =>
  assertValid(validateSkillDescription(description), 'description')

const normalizeKeywords = (keywords: readonly string[]): readonly string[] => [
  ...new Set(keywords.map((keyword) => keyword.trim().toLowerCase()).filter((keyword) => keyword !== '')),
]

/** What the file of a new skill says. */
export const newContents = (
  name: string,
  { description, keywords = [], activation = DEFAULT_SKILL_ACTIVATION, body }: SkillCreateInput,
): SkillMdContents => {
  const now = Date.now()
  return {
    name,
    description,
    keywords: normalizeKeywords(keywords),
    source: 'user',
    enabled: true,
    activation,
    visibility: 'private',
    createdAt: now,
    updatedAt: now,
    extraFrontmatter: {},
    extraMetadata: {},
    body: body?.trim() ? body : skillTemplate(name, description),
  }
}

/** What the file says after a change, under this name. */
export const changedContents = (
  stored: SkillMdContents,
  name: string,
  change: Omit<SkillUpdate, 'id' | 'name'>,
): SkillMdContents => ({
  ...stored,
  name,
  description: change.description ?? stored.description,
  keywords: change.keywords ? normalizeKeywords(change.keywords) : stored.keywords,
  enabled: change.enabled ?? stored.enabled,
  activation: change.activation ?? stored.activation,
  body: change.body ?? stored.body,
  updatedAt: Date.now(),
})

/** What the file of a copy says: what is known of its origin comes from us, never from the file that is copied. */
export const copiedContents = (
  { description, keywords, activation, publisher, extraFrontmatter, extraMetadata, body }: SkillMdContents,
  name: string,
  facts: Partial<SkillMdContents>,
): SkillMdContents => {
  const now = Date.now()
  return {
    name,
    description,
    keywords,
    source: 'imported',
    createdAt: now,
    enabled: true,
    activation,
    visibility: 'private',
    ...facts,
    publisher,
    updatedAt: now,
    extraFrontmatter,
    extraMetadata,
    body,
  }
}

/** What a file says of its skill's entry in the registry, changed by what is told of it now. */
export const remoteFacts = ({ isOfficial, ...meta }: SkillRemoteMeta): Partial<SkillMdContents> => ({
  ...given(meta),
  ...(isOfficial !== undefined && { isOfficial: isOfficial || undefined }),
})

/** What a new version of a skill leaves as the person has it. */
export const keptBy = (
  { enabled, activation, displayName, sharedId, createdAt }: SkillSummary,
  next: SkillRemoteMeta,
): Partial<SkillMdContents> => ({
  enabled,
  activation,
  createdAt,
  sharedId,
  // Without a title they have named it themselves.
  displayName: displayName && (next.displayName ?? displayName),
})

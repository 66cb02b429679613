import {
  MAX_SKILL_DESCRIPTION_LENGTH,
  type SkillCreateInput,
  type SkillFileEntry,
  type SkillFileKind,
  type SkillSummary,
} from '#shared/extensions'
import { nameToSave } from '../../name-to-save.ts'

/** A file that joins the skill when it is saved. */
export interface AddedFile {
  readonly path: string
  readonly kind: SkillFileKind
}

/** A skill as it stands in the editor. */
export interface SkillDraft {
  readonly name: string
  readonly description: string
  /** As they are written, separated by commas. */
  readonly keywords: string
  readonly activation: SkillSummary['activation']
  readonly body: string
  readonly files: readonly SkillFileEntry[]
  readonly addedFiles: readonly AddedFile[]
}

export const emptyDraft: SkillDraft = {
  name: '',
  description: '',
  keywords: '',
  activation: 'manual',
  body: '',
  files: [],
  addedFiles: [],
}

export const draftOf = (skill: SkillSummary, body: string, files: readonly SkillFileEntry[]): SkillDraft => ({
  name: skill.name,
  description: skill.description,
  keywords: skill.keywords?.join(', ') ?? '',
  activation: skill.activation,
  body,
  files,
  addedFiles: [],
})

/** Finds mistakes that still keep the skill from being saved. */
export const mistakesOf = (draft: SkillDraft, skill?: SkillSummary) => ({
  name: !nameToSave(draft, skill, 'new-skill'),
  description: !draft.description.trim() || draft.description.trim().length > MAX_SKILL_DESCRIPTION_LENGTH,
  body: !draft.body.trim(),
})

export const contentsOf = (draft: SkillDraft, skill?: SkillSummary): SkillCreateInput => ({
  name: nameToSave(draft, skill, 'new-skill'),
  description: draft.description.trim(),
  keywords: draft.keywords.split(/[,、，]/),
  activation: draft.activation,
  body: draft.body,
})

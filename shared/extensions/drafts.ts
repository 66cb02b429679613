import type { Activation, SkillFileKind } from './skills.ts'

/** A file of a run that could travel with the skill that is made from it. */
export interface SkillDraftReference {
  readonly id: string
  readonly sourcePath: string
  readonly name: string
  readonly kind: SkillFileKind
  readonly label: string
  /** Why the model would take it along; may be empty. */
  readonly rationale: string
  readonly recommendedInclude: boolean
  readonly origin: 'attached' | 'generated' | 'template' | 'observed'
}

/** A skill as the model proposes it, before the person has looked at it. */
export interface SkillDraft {
  readonly draftId: string
  /** The session of the AI history that it was made from. */
  readonly sourceSessionId: string
  readonly sourceTitle: string
  readonly name: string
  readonly description: string
  readonly keywords: readonly string[]
  readonly activation: Activation
  readonly body: string
  readonly references: readonly SkillDraftReference[]
  /** The recorded steps, as JSON. */
  readonly stepsJson?: string
  /** The recording went on longer than a skill can. */
  readonly isCut?: true
  /** In milliseconds since 1970. */
  readonly createdAt: number
}

/** Begins the part of a skill's instructions that tells what was done, with the words of programs and pages. */
export const STEPS_HEADING = '## Recorded steps'

/** The page of the main window on which a draft is reviewed. */
export const teachDraftPath = (draftId: string): string =>
  `/extensions/skills?teachDraft=${encodeURIComponent(draftId)}`

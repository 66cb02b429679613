import { pick } from 'es-toolkit'
import type { TFunction } from 'i18next'
import { findSampleProject } from '#renderer/projects/store'
import { PROJECT_INSTRUCTIONS_MAX_LENGTH } from '#shared/limits'
import { emptyProject, type Project, type ProjectFields } from '#shared/projects'
import type { WizardStep } from './steps.ts'

export type ProjectDraft = ProjectFields

/** What each part of the setup shows and changes. */
export interface StepProps {
  draft: ProjectDraft
  onChange(change: Partial<ProjectDraft>): void
}

const fields = Object.keys(emptyProject) as (keyof ProjectDraft)[]

export const draftOfProject = (project: Project): ProjectDraft => pick(project, fields)

/** A new project, or one that begins with a sample in the person's language. */
export const draftOfSample = (sampleId: string | null, t: (key: string) => string): ProjectDraft => {
  const sample = findSampleProject(sampleId)
  if (!sample) return emptyProject
  const text = (name: string) => t(`common:projects.samples.${sample.id}.${name}`)
  return {
    ...emptyProject,
    name: text('name'),
    description: text('description'),
    instructions: text('instructions'),
    starterPrompts: [text('starter1'), text('starter2'), text('starter3')],
    sampleId: sample.id,
  }
}

export const areTooLong = (instructions: string): boolean =>
  instructions.trim().length > PROJECT_INSTRUCTIONS_MAX_LENGTH

/** How long the instructions are, and may be. */
export const countOf = (t: TFunction, instructions: string): string =>
  t('common:projects.fields.instructions.count', {
    count: instructions.length,
    max: PROJECT_INSTRUCTIONS_MAX_LENGTH,
  })

/** The step at which something has to be mended before the project can be stored. */
export const faultyStepOf = ({ name, instructions }: ProjectDraft): WizardStep | null => {
  if (!name.trim()) return 'basics'
  return areTooLong(instructions) ? 'instructions' : null
}

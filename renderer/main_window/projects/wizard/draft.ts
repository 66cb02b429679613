import { pick } from 'es-toolkit'
import { findSampleProject } from '#renderer/projects/store'
import type { Project, ProjectFields } from '#shared/projects'

export type ProjectDraft = ProjectFields

export const emptyDraft: ProjectDraft = {
  name: '',
  description: '',
  workingDirectory: null,
  restrictToWorkingDirectory: false,
  instructions: '',
  contextFiles: [],
  skillIds: [],
  mcpServerIds: [],
  starterPrompts: [],
}

const fields = Object.keys(emptyDraft) as (keyof ProjectDraft)[]

export const draftOfProject = (project: Project): ProjectDraft => pick(project, fields)

/** A new project, or one that begins with a sample in the person's language. */
export const draftOfSample = (sampleId: string | null, t: (key: string) => string): ProjectDraft => {
  const sample = findSampleProject(sampleId)
  if (!sample) return emptyDraft
  const text = (name: string) => t(`common:projects.samples.${sample.id}.${name}`)
  return {
    ...emptyDraft,
    name: text('name'),
    description: text('description'),
    instructions: text('instructions'),
    starterPrompts: [text('starter1'), text('starter2'), text('starter3')],
    sampleId: sample.id,
  }
}

import type { WizardStep } from './wizard/steps.ts'

export const PROJECTS_PATH = '/projects'
export const NEW_PROJECT_PATH = `${PROJECTS_PATH}/new`

export const sampleProjectPath = (sampleId: string): string =>
  `${NEW_PROJECT_PATH}?sample=${encodeURIComponent(sampleId)}`

export const projectPath = (id: string): string => `${PROJECTS_PATH}/${encodeURIComponent(id)}`

export const projectEditorPath = (id: string, step?: WizardStep): string =>
  `${projectPath(id)}/edit${step ? `?step=${step}` : ''}`

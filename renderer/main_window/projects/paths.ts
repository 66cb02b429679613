import { PROJECTS_PATH, projectPath } from '#renderer/projects/store'
import type { WizardStep } from './wizard/steps.ts'

export const NEW_PROJECT_PATH = `${PROJECTS_PATH}/new`

export const sampleProjectPath = (sampleId: string): string =>
  `${NEW_PROJECT_PATH}?sample=${encodeURIComponent(sampleId)}`

export const projectEditorPath = (id: string, step?: WizardStep): string =>
  `${projectPath(id)}/edit${step ? `?step=${step}` : ''}`

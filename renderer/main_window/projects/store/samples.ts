import type { IconName } from '#shared/theme'

/** A project to begin with. Its texts stand under `common:projects.samples.` and its id. */
export interface SampleProject {
  /** Stored in projects and their packages, so it stays as it is. */
  readonly id: string
  readonly icon: IconName
  readonly nameKey: string
  readonly descriptionKey: string
}

const icons: readonly (readonly [id: string, icon: IconName])[] = [
  ['research', 'globe'],
  ['writing', 'mail'],
  ['meetings', 'communicate'],
  ['reports', 'presentationChart'],
  ['developer', 'build'],
  ['jobSearch', 'purchaseOrder'],
  ['study', 'library'],
]

export const SAMPLE_PROJECTS: readonly SampleProject[] = icons.map(([id, icon]) => ({
  id,
  icon,
  nameKey: `common:projects.samples.${id}.name`,
  descriptionKey: `common:projects.samples.${id}.description`,
}))

export const findSampleProject = (id: string | null | undefined): SampleProject | undefined =>
  SAMPLE_PROJECTS.find((sample) => sample.id === id)

import { attachmentDisplayName } from '#renderer/context'
import type { Project } from '#shared/projects'
import type { IconName } from '#shared/theme'
import { findSampleProject } from './samples.ts'

const comparable = (path: string): string => path.replaceAll('\\', '/').replace(/\/+$/, '').toLowerCase()

/** Only a hint for people: the main process knows links, and the rules of the system. */
export const isFolderInside = (folder: string, root: string): boolean =>
  `${comparable(folder)}/`.startsWith(`${comparable(root)}/`)

export const projectIcon = ({ sampleId }: Pick<Project, 'sampleId'>): IconName =>
  findSampleProject(sampleId)?.icon ?? 'folderOpen'

/** The last name of a path. */
export const folderName = (path: string): string => attachmentDisplayName(path) || path

import type {
  Project,
  ProjectCreateInput,
  ProjectExportChoice,
  ProjectExportSummary,
  ProjectImportPreview,
  ProjectUpdate,
} from '#shared/projects'
import type { ToldList } from './told-list.ts'

/** All of them concern the projects of the user who is signed in now. */
interface ProjectRequests {
  /** Those that were used last come first. */
  'projects-list': (known?: number) => ToldList<Project> | null
  'projects-get': (id: string) => Project | null
  'projects-create': (input: ProjectCreateInput) => Project
  /** Null when there is no such project, as the others. */
  'projects-update': (change: ProjectUpdate) => Project | null
  'projects-delete': (id: string) => void
  /** Lets the person choose one, beginning in the given folder. Null when they chose none. */
  'projects-pick-folder': (startIn: string | null) => string | null
  /** Whether anything is at a path. Those that give no answer in time are left out. */
  'projects-check-paths': (paths: readonly string[]) => Readonly<Record<string, boolean>>
  /** Opens nothing but folders. */
  'projects-open-folder': (path: string) => boolean
  'projects-export-summary': (id: string) => ProjectExportSummary | null
  /** Saves a package where the person wants it, and answers its path. */
  'projects-export': (id: string, choice: ProjectExportChoice) => string | null
  /** Lets the person choose a package, and tells what it would bring. */
  'projects-pick-import': () => ProjectImportPreview | null
  /** Without a folder the project gets the one that the preview suggested. */
  'projects-confirm-import': (token: string, folder: string | null) => Project | null
  'projects-cancel-import': (token: string) => void
}

interface ProjectMessagesToWindows {
  /** The projects have changed: who shows them lists them again. */
  'projects-changed': () => void
}

export interface ProjectChannels {
  requests: ProjectRequests
  toWindows: ProjectMessagesToWindows
}

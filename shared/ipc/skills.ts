import type {
  InstalledSkill,
  SkillBundle,
  SkillCreateInput,
  SkillFileEntry,
  SkillFileKind,
  SkillImportResult,
  SkillRemoteMeta,
  SkillSummary,
  SkillUpdate,
} from '#shared/extensions'
import type { ExportOutcome } from './ai-history.ts'
import type { ToldList } from './told-list.ts'

/** All of them concern the skills of the user who is signed in now. */
interface SkillRequests {
  'skills-list': (known?: number) => ToldList<SkillSummary> | null
  'skills-create': (input: SkillCreateInput) => SkillSummary
  'skills-update': (change: SkillUpdate) => SkillSummary
  'skills-duplicate': (id: string) => SkillSummary
  'skills-delete': (id: string) => void
  'skills-disable': (ids: readonly string[]) => void
  /** Lets the person choose one. */
  'skills-import': (kind: 'folder' | 'zip') => SkillImportResult
  'skills-body': (id: string) => string | null
  'skills-files': (id: string) => readonly SkillFileEntry[]
  'skills-pick-files': (kind: SkillFileKind) => {
    readonly paths: readonly string[]
    /** Names of chosen files that are too large for a skill. */
    readonly tooLarge: readonly string[]
  }
  'skills-add-file': (id: string, sourcePath: string, kind: SkillFileKind) => SkillFileEntry
  'skills-add-file-contents': (
    id: string,
    name: string,
    kind: SkillFileKind,
    contents: string,
  ) => SkillFileEntry
  'skills-delete-file': (id: string, relPath: string) => void
  'skills-open-file': (id: string, relPath: string) => void
  'skills-open-folder': (id: string) => void
  /** The skill as a package for others. */
  'skills-export': (id: string) => SkillBundle
  /** Saves a skill's archive as a file where the person wants it. */
  'skills-save-archive': (id: string) => ExportOutcome
  /**
   * Fetches a package and installs it, in the place of the skill with the same `remoteId`. Nothing is installed
   * unless the package has the meta's `remoteChecksum`. What the person changed there stays as a copy.
   */
  'skills-install-from-url': (url: string, meta: SkillRemoteMeta) => InstalledSkill
  'skills-set-remote-meta': (id: string, meta: SkillRemoteMeta) => SkillSummary
}

interface SkillMessagesToWindows {
  /** The skills have changed: who shows them lists them again. */
  'skills-changed': () => void
}

export interface SkillChannels {
  requests: SkillRequests
  toWindows: SkillMessagesToWindows
}

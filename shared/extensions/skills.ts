/** Largest archive of a skill, and largest single file that is added to one, in bytes. */
export const MAX_SKILL_FILE_SIZE = 10_485_760

export const DEFAULT_SKILL_ACTIVATION = 'manual'

/** Where a skill came from. */
export type SkillSource = 'user' | 'imported' | 'organization' | 'marketplace'

/** Whether the assistant takes a skill or a connector by itself when it fits, or only when the person chose it. */
export type Activation = 'auto' | 'manual'

export type Visibility = 'private' | 'organization' | 'public'

/** What the file SKILL.md says of its skill beside name, description and instructions. */
interface SkillFacts {
  readonly keywords?: readonly string[]
  readonly source: SkillSource
  readonly enabled: boolean
  readonly activation: Activation
  readonly visibility: Visibility
  readonly publisher?: string
  /** In milliseconds since 1970, as `updatedAt`. */
  readonly createdAt: number
  readonly updatedAt: number
  /** Its title in the registry, until the person gives it another name. */
  readonly displayName?: string
  /** The id of the package that was last installed or published. */
  readonly remoteId?: string
  /** The person's own entry in the registry, where they have shared somebody else's skill. */
  readonly sharedId?: string
  readonly remoteVersion?: number
  readonly remoteChecksum?: string
  /** Fingerprint of its words and files as the registry has them. Another one now: the person changed them. */
  readonly remoteFingerprint?: string
  readonly organizationId?: string
  readonly isOfficial?: true
}

export interface SkillMdContents extends SkillFacts {
  /** Empty when the file has none. */
  readonly name: string
  readonly description: string
  /** Whatever other programs noted there. It is kept. */
  readonly extraFrontmatter: Readonly<Record<string, unknown>>
  readonly extraMetadata: Readonly<Record<string, unknown>>
  /** The instructions, in Markdown. */
  readonly body: string
}

/** One skill, as it is listed. */
export interface SkillSummary extends SkillFacts {
  /** The name of its folder, like `name`. */
  readonly id: string
  readonly name: string
  readonly description: string
  readonly dirPath: string
  readonly skillMdPath: string
  readonly hasScripts: boolean
  readonly hasReferences: boolean
}

/** What is wrong with a skill that can't be imported. */
export type SkillImportProblem =
  | 'noSkillMd'
  | 'name'
  | 'description'
  | 'tooLarge'
  /** The archive would write outside the skill's folder. */
  | 'unsafePath'
  | 'notZip'

/** Null when the person chose none. */
export type SkillImportResult = SkillSummary | { readonly problem: SkillImportProblem } | null

export interface SkillCreateInput {
  readonly name: string
  readonly description: string
  readonly keywords?: readonly string[]
  readonly activation?: Activation
  readonly body?: string
}

/** Changes of a skill. Fields that are left out stay as they are. */
export interface SkillUpdate {
  readonly id: string
  readonly name?: string
  readonly description?: string
  readonly keywords?: readonly string[]
  readonly enabled?: boolean
  readonly activation?: Activation
  readonly body?: string
}

/** Scripts that the assistant can run for a skill, by the endings of their names. */
export const SKILL_SCRIPTS: readonly string[] = ['.js', '.mjs', '.cjs', '.py', '.sh', '.ps1']

export type SkillFileKind = 'reference' | 'script' | 'asset'

/** A file that travels with a skill. */
export interface SkillFileEntry {
  /** Below the skill's folder, with "/" between its parts. */
  readonly relPath: string
  readonly name: string
  readonly kind: SkillFileKind
  /** In bytes. */
  readonly size: number
}

/** A skill that a conversation has taken up, and whether the person chose it. */
export interface ChosenSkill {
  readonly id: string
  readonly isChosen: boolean
}

/** A skill with all that the assistant needs to follow it. */
export interface RunSkill extends ChosenSkill {
  readonly name: string
  readonly description: string
  readonly dirPath: string
  /** The person wrote it themselves. */
  readonly isOwn: boolean
  /** The newest goal calls for it; otherwise it is only kept from an earlier one. */
  readonly isForGoal: boolean
  /** Its instructions. */
  readonly body: string
  /** Another one as soon as somebody changes its instructions or files. */
  readonly version: string
  readonly files: readonly (SkillFileEntry & {
    /** The content of a short text that the instructions speak of. */
    readonly text?: string
  })[]
  /** Buttons that it keeps the assistant from. */
  readonly blockedControls: readonly string[]
}

/** What ties a skill to its entry in the registry. A field that is left out stays as it is stored. */
export interface SkillRemoteMeta
  extends Partial<
    Pick<
      SkillFacts,
      | 'source'
      | 'visibility'
      | 'displayName'
      | 'remoteId'
      | 'sharedId'
      | 'remoteVersion'
      | 'remoteChecksum'
      | 'remoteFingerprint'
      | 'organizationId'
    >
  > {
  readonly isOfficial?: boolean
}

/** A skill from the registry, after it was installed or brought up to date. */
export interface InstalledSkill extends SkillSummary {
  /** The name of a copy with what the person had changed in the skill that was there before. */
  readonly changesKeptIn?: string
}

/** A zip archive in base64, or the file that keeps it from being one: a key of the person stands in it. */
export type SkillBundle =
  { readonly archive: string; readonly fingerprint: string } | { readonly secretIn: string }

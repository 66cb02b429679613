import { cp, lstat, mkdir, realpath, rmdir, stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, renamePatiently, userBucket } from '#main/node'
import {
  DEFAULT_SKILL_ACTIVATION,
  findFreeName,
  type InstalledSkill,
  type RunSkill,
  type SkillBundle,
  type SkillCreateInput,
  type SkillFileEntry,
  type SkillFileKind,
  type SkillMdContents,
  type SkillRemoteMeta,
  type SkillSummary,
  type SkillUpdate,
  slugifySkillName,
  type ValidationResult,
  validateSkillDescription,
  validateSkillName,
} from '#shared/extensions'
import { portableFileName } from '#shared/files'
import { given, initializeQueue } from '#shared/lib'
import { fetchPackage } from './fetch-package.ts'
import { findSecret } from './find-secret.ts'
import { KnownSkills } from './known-skills.ts'
import { readForRun } from './read-for-run.ts'
import { RefusedSkillError } from './refused-skill.ts'
import { type SkillWish, selectSkillsForGoal } from './select-skills.ts'
import { archiveSkill, extractSkillArchive } from './skill-archive.ts'
import { SkillFiles } from './skill-files.ts'
import { skillFingerprint } from './skill-fingerprint.ts'
import { isThere, locateSkillDir, readSkillDir } from './skill-folder.ts'
import { parseSkillMd, SKILL_MD, writeSkillMd } from './skill-md.ts'
import { RENAMED, writeRenamed } from './skill-rename.ts'
import { skillTemplate } from './skill-template.ts'
import { discard, inUnfinished, putInPlace, removeUnfinished, skillFolders } from './whole-folders.ts'

const logger = createLogger('[SkillsService]:')

const assertValid = (result: ValidationResult, problem: 'name' | 'description'): void => {
  if (!result.valid) throw new RefusedSkillError(problem, result.error)
}

/** What a file says of its skill's entry in the registry, changed by what is told of it now. */
const remoteFacts = ({ isOfficial, ...meta }: SkillRemoteMeta): Partial<SkillMdContents> => ({
  ...given(meta),
  ...(isOfficial !== undefined && { isOfficial: isOfficial || undefined }),
})

/** What a new version of a skill leaves as the person has it. */
const keptBy = (
  { enabled, activation, displayName, sharedId, createdAt }: SkillSummary,
  next: SkillRemoteMeta,
): Partial<SkillMdContents> => ({
  enabled,
  activation,
  createdAt,
  sharedId,
  // Without a title they have named it themselves.
  displayName: displayName && (next.displayName ?? displayName),
})

const normalizeKeywords = (keywords: readonly string[]): readonly string[] => [
  ...new Set(keywords.map((keyword) => keyword.trim().toLowerCase()).filter((keyword) => keyword !== '')),
]

/**
 * The skills of each user, as folders on the disk. What people change there by hand counts at once. One thing is done after another, and each is there whole or not at all.
 */
export class SkillsService {
  readonly #baseDir: string
  readonly #queue = initializeQueue()
  readonly #files = new SkillFiles()
  readonly #known = new KnownSkills()
  /** Libraries from which the leftovers of an earlier run of Norvanta are gone. */
  readonly #tidied = new Set<string>()
  #rootDir: string

  constructor(baseDir: string) {
    this.#baseDir = baseDir
    this.#rootDir = join(baseDir, userBucket(null))
  }

  /** Goes on with the library of this user, who also gets the skills that belong to nobody. */
  setUser(userId: string | null): Promise<void> {
    const rootDir = join(this.#baseDir, userBucket(userId))
    this.#rootDir = rootDir
    return this.#queue.run(async () => {
      this.#known.forget()
      await this.#tidy(rootDir)
      if (userId === null) return
      const anonymous = join(this.#baseDir, ANONYMOUS_BUCKET)
      await this.#tidy(anonymous)
      for (const source of [this.#baseDir, anonymous])
        if (source !== rootDir) await this.#adopt(source, rootDir)
      await rmdir(anonymous).catch(() => {})
    })
  }

  getRootDir(): string {
    return this.#rootDir
  }

  /** Lists the skills: those that are switched on first, then by their names. */
  list(): Promise<readonly SkillSummary[]> {
    return this.#run((rootDir) => this.#list(rootDir))
  }

  create(input: SkillCreateInput): Promise<SkillSummary> {
    return this.#run(async (rootDir) => {
      assertValid(validateSkillName(input.name), 'name')
      assertValid(validateSkillDescription(input.description), 'description')
      const name = await this.#freeName(rootDir, input.name.trim())
      const now = Date.now()
      const contents: SkillMdContents = {
        name,
        description: input.description,
        keywords: normalizeKeywords(input.keywords ?? []),
        source: 'user',
        enabled: true,
        activation: input.activation ?? DEFAULT_SKILL_ACTIVATION,
        visibility: 'private',
        createdAt: now,
        updatedAt: now,
        extraFrontmatter: {},
        extraMetadata: {},
        body: input.body?.trim() ? input.body : skillTemplate(name, input.description),
      }
      await this.#add(rootDir, name, (folder) => writeSkillMd(folder, contents))
      return this.#readBack(rootDir, name, 'Failed to read back the created skill.')
    })
  }

  update(change: SkillUpdate): Promise<SkillSummary> {
    return this.#run((rootDir) => this.#update(rootDir, change))
  }

  /** Switches skills off. One that can't be is left out. Gives how many were. */
  disable(ids: readonly string[]): Promise<number> {
    return this.#run(async (rootDir) => {
      if (ids.length === 0) return 0
      const skills = await this.#list(rootDir)
      let count = 0
      for (const { id } of skills.filter((skill) => skill.enabled && ids.includes(skill.id)))
        await this.#update(rootDir, { id, enabled: false }).then(
          () => count++,
          (error) => logger.warn(`Could not disable skill "${id}":`, error),
        )
      return count
    })
  }

  delete(id: string): Promise<void> {
    return this.#run(async (rootDir) => {
      const skill = await this.#find(rootDir, id)
      if (skill) await discard(rootDir, skill.name)
    })
  }

  /** Takes over somebody's skill, from a folder or a zip archive. */
  async import(path: string): Promise<SkillSummary> {
    const rootDir = this.#rootDir
    const isFolder = (await stat(path)).isDirectory()
    if (!isFolder && !/\.zip$/i.test(path))
      throw new RefusedSkillError('notZip', 'Choose a skill folder or a .zip archive.')
    return inUnfinished(rootDir, async (unpacked) => {
      if (!isFolder) await extractSkillArchive(path, unpacked, 'import')
      const source = await locateSkillDir(isFolder ? await realpath(path) : unpacked)
      return this.#run(() => this.#copyFolder(rootDir, source, { source: 'imported' }), rootDir)
    })
  }

  /** Fetches a package of the registry and installs it. Nothing changes unless it has the checksum of its entry. */
  async installFromUrl(url: string, meta: SkillRemoteMeta): Promise<InstalledSkill> {
    const rootDir = this.#rootDir
    return inUnfinished(rootDir, async (folder) =>
      this.installFromBundle(await fetchPackage(url, meta.remoteChecksum, folder), meta, rootDir),
    )
  }

  /**
   * Installs a zip archive, in the place of the skill with the same `remoteId`. When that is used stays as the person
   * wanted; its files are those of the archive. What the person had changed there stays as a copy.
   */
  installFromBundle(
    archive: string,
    meta: SkillRemoteMeta,
    rootDir = this.#rootDir,
  ): Promise<InstalledSkill> {
    return inUnfinished(rootDir, async (unpacked) => {
      await extractSkillArchive(archive, unpacked, 'install')
      const source = await locateSkillDir(unpacked)
      return this.#run(async () => {
        const installed = meta.remoteId
          ? (await this.#list(rootDir)).find(({ remoteId }) => remoteId === meta.remoteId)
          : undefined
        const remoteFingerprint = await skillFingerprint(source)
        const copy = installed && (await this.#keepChanges(rootDir, installed, remoteFingerprint))
        const facts = {
          source: 'organization',
          visibility: 'organization',
          ...remoteFacts(meta),
          remoteFingerprint,
          ...(installed && keptBy(installed, meta)),
        } as const
        const skill = await this.#copyFolder(rootDir, source, facts, installed?.name)
        return { ...skill, ...(copy && { changesKeptIn: copy.name }) }
      }, rootDir)
    })
  }

  /** Notes to which entry of the registry a skill belongs. */
  setRemoteMeta(id: string, meta: SkillRemoteMeta): Promise<SkillSummary> {
    return this.#run(async (rootDir) => {
      const { dirPath } = await this.#get(rootDir, id)
      const stored = await parseSkillMd(dirPath)
      await writeSkillMd(dirPath, { ...stored, name: id, ...remoteFacts(meta), updatedAt: Date.now() })
      return this.#readBack(rootDir, id, 'Failed to read back the skill after stamping remote metadata.')
    })
  }

  /** Copies a skill with its files. It is used only when the person chooses it, or two would answer the same wish. */
  duplicate(id: string): Promise<SkillSummary> {
    return this.#run(async (rootDir) => this.#duplicate(rootDir, await this.#get(rootDir, id)))
  }

  /** The skill as a zip archive, in base64. */
  exportToZip(id: string): Promise<string> {
    return this.#run(async (rootDir) =>
      (await archiveSkill((await this.#get(rootDir, id)).dirPath)).toString('base64'),
    )
  }

  /** The skill as a package for others, unless one of these secrets stands in it. */
  exportBundle(id: string, secrets: readonly string[]): Promise<SkillBundle> {
    return this.#run(async (rootDir) => {
      const { dirPath } = await this.#get(rootDir, id)
      const secretIn = await findSecret(dirPath, secrets)
      if (secretIn) return { secretIn }
      const archive = (await archiveSkill(dirPath)).toString('base64')
      return { archive, fingerprint: await skillFingerprint(dirPath) }
    })
  }

  /**
   * The skills that a run follows, with all that the assistant needs. One that can't be read is left out, and so is one
   * that isn't allowed: somebody may have put its folder there by hand.
   */
  forRun(
    wish: SkillWish,
    isAllowed: (skill: SkillSummary) => boolean = () => true,
  ): Promise<readonly RunSkill[]> {
    return this.#run(async (rootDir) => {
      const skills = (await this.#list(rootDir)).filter(isAllowed)
      const read = selectSkillsForGoal(skills, wish).map(async (chosen) => {
        const skill = skills.find(({ id }) => id === chosen.id)
        return skill ? readForRun(skill, chosen, this.#files) : null
      })
      const settled = await Promise.allSettled(read)
      return settled.flatMap((one) => (one.status === 'fulfilled' && one.value ? [one.value] : []))
    })
  }

  getDirPath(id: string): Promise<string | null> {
    return this.#run(async (rootDir) => (await this.#find(rootDir, id))?.dirPath ?? null)
  }

  /** The skill's instructions; null when there are none to be read. */
  getBody(id: string): Promise<string | null> {
    return this.#run(async (rootDir) => {
      const skill = await this.#find(rootDir, id)
      return skill ? (await parseSkillMd(skill.dirPath)).body : null
    })
  }

  listFiles(id: string): Promise<readonly SkillFileEntry[]> {
    return this.#run(async (rootDir) => {
      const skill = await this.#find(rootDir, id)
      return skill ? this.#files.list(skill.dirPath) : []
    })
  }

  addFileFromPath(id: string, sourcePath: string, kind: SkillFileKind): Promise<SkillFileEntry> {
    return this.#run(async (rootDir) =>
      this.#files.addFromPath((await this.#get(rootDir, id)).dirPath, sourcePath, kind),
    )
  }

  addFileContents(id: string, name: string, kind: SkillFileKind, contents: string): Promise<SkillFileEntry> {
    return this.#run(async (rootDir) =>
      this.#files.addContents((await this.#get(rootDir, id)).dirPath, name, kind, contents),
    )
  }

  /** Null for what isn't a file of the skill. */
  resolveFilePath(id: string, relPath: string): Promise<string | null> {
    return this.#run(async (rootDir) => {
      const skill = await this.#find(rootDir, id)
      return skill ? this.#files.resolve(skill.dirPath, relPath) : null
    })
  }

  deleteFile(id: string, relPath: string): Promise<void> {
    return this.#run(async (rootDir) => {
      const skill = await this.#find(rootDir, id)
      if (skill) await this.#files.delete(skill.dirPath, relPath)
    })
  }

  /** Runs a task for the user of now. Who signs in meanwhile doesn't get what was asked for somebody else. */
  #run<Result>(task: (rootDir: string) => Promise<Result>, rootDir = this.#rootDir): Promise<Result> {
    return this.#queue.run(async () => {
      await mkdir(rootDir, { recursive: true })
      return task(rootDir)
    })
  }

  async #list(rootDir: string): Promise<readonly SkillSummary[]> {
    const names = await skillFolders(rootDir)
    return (await Promise.all(names.map((name) => this.#read(rootDir, name))))
      .filter((skill) => skill !== null)
      .sort((one, other) => Number(other.enabled) - Number(one.enabled) || one.name.localeCompare(other.name))
  }

  /** However many others there are, only this one is read. */
  async #find(rootDir: string, id: string): Promise<SkillSummary | null> {
    // Windows and macOS would open it by names that are written otherwise, too.
    return (await skillFolders(rootDir)).includes(id) ? this.#read(rootDir, id) : null
  }

  /** Null for a folder that is no skill, or one that can't be read. */
  async #read(rootDir: string, name: string): Promise<SkillSummary | null> {
    try {
      return await this.#known.read(join(rootDir, name), name)
    } catch (error) {
      logger.warn(`Skipping unreadable skill "${name}":`, error)
      return null
    }
  }

  async #get(rootDir: string, id: string): Promise<SkillSummary> {
    const skill = await this.#find(rootDir, id)
    if (!skill) throw new Error(`Skill "${id}" not found.`)
    return skill
  }

  async #readBack(rootDir: string, name: string, problem: string): Promise<SkillSummary> {
    const skill = await readSkillDir(join(rootDir, name), name)
    if (!skill) throw new Error(problem)
    return skill
  }

  /** Makes a skill's folder beside the library's others, and shows it only when it is whole. */
  #add(rootDir: string, name: string, fill: (folder: string) => Promise<void>): Promise<void> {
    return inUnfinished(rootDir, async (folder) => {
      await fill(folder)
      await putInPlace(rootDir, folder, name)
    })
  }

  async #update(rootDir: string, { id, ...change }: SkillUpdate): Promise<SkillSummary> {
    const { dirPath, name: oldName } = await this.#get(rootDir, id)
    const stored = await parseSkillMd(dirPath)
    const wanted = change.name?.trim() ?? oldName
    const description = change.description ?? stored.description
    // Both before anything changes: a refused update must leave all as it was.
    if (wanted !== oldName) assertValid(validateSkillName(wanted), 'name')
    assertValid(validateSkillDescription(description), 'description')

    const name = wanted === oldName ? oldName : await this.#freeName(rootDir, wanted)
    const contents: SkillMdContents = {
      ...stored,
      name,
      description,
      keywords: change.keywords ? normalizeKeywords(change.keywords) : stored.keywords,
      enabled: change.enabled ?? stored.enabled,
      activation: change.activation ?? stored.activation,
      body: change.body ?? stored.body,
      updatedAt: Date.now(),
      ...(name !== oldName && { displayName: undefined }),
    }
    if (name === oldName) await writeSkillMd(dirPath, contents)
    else await writeRenamed(dirPath, join(rootDir, name), contents)
    return this.#readBack(rootDir, name, 'Failed to read back the updated skill.')
  }

  #duplicate(rootDir: string, { dirPath, source, organizationId }: SkillSummary): Promise<SkillSummary> {
    return this.#copyFolder(rootDir, dirPath, {
      // What others wrote stays theirs, and what an organization wrote is allowed as long as its own skills are.
      source: source === 'marketplace' ? 'imported' : source,
      ...(source === 'organization' && { organizationId }),
      activation: DEFAULT_SKILL_ACTIVATION,
    })
  }

  /** Copies a skill that is about to be replaced, if the person changed it since it came. */
  async #keepChanges(
    rootDir: string,
    installed: SkillSummary,
    next: string,
  ): Promise<SkillSummary | undefined> {
    const now = await skillFingerprint(installed.dirPath)
    return now === installed.remoteFingerprint || now === next
      ? undefined
      : this.#duplicate(rootDir, installed)
  }

  async #copyFolder(
    rootDir: string,
    origin: string,
    facts: Partial<SkillMdContents>,
    replacedName?: string,
  ): Promise<SkillSummary> {
    const stored = await parseSkillMd(origin)
    const wanted = stored.name || slugifySkillName(basename(origin))
    assertValid(validateSkillName(wanted), 'name')
    assertValid(validateSkillDescription(stored.description), 'description')
    const name = replacedName ?? (await this.#freeName(rootDir, wanted))
    const now = Date.now()
    await this.#add(rootDir, name, async (folder) => {
      // A link could lead to anything on this computer, and would go out again with the next export. And what looks
      // like a change of name, in capitals too on Windows and macOS, would replace what is written below.
      const belongs = async (path: string) =>
        path.toLowerCase() !== join(origin, RENAMED).toLowerCase() && !(await lstat(path)).isSymbolicLink()
      await cp(origin, folder, { recursive: true, filter: belongs })
      await writeSkillMd(folder, {
        name,
        description: stored.description,
        keywords: stored.keywords,
        source: 'imported',
        createdAt: now,
        enabled: true,
        activation: stored.activation,
        visibility: 'private',
        ...facts,
        publisher: stored.publisher,
        updatedAt: now,
        extraFrontmatter: stored.extraFrontmatter,
        extraMetadata: stored.extraMetadata,
        body: stored.body,
      })
    })
    return this.#readBack(rootDir, name, 'Failed to read back the new skill.')
  }

  /** Finds one that no other skill in the folder has. */
  #freeName(rootDir: string, name: string): Promise<string> {
    return findFreeName(
      name,
      async (free) => portableFileName(free) === free && !(await isThere(join(rootDir, free))),
    )
  }

  async #tidy(rootDir: string): Promise<void> {
    if (!this.#tidied.has(rootDir)) await removeUnfinished(rootDir)
    this.#tidied.add(rootDir)
  }

  async #adopt(source: string, rootDir: string): Promise<void> {
    for (const name of await skillFolders(source).catch(() => [])) {
      if (!(await isThere(join(source, name, SKILL_MD)))) continue
      if (await isThere(join(rootDir, name))) {
        logger.warn(`Left unowned skill "${name}" in place — the name is taken`)
        continue
      }
      try {
        await mkdir(rootDir, { recursive: true })
        await renamePatiently(join(source, name), join(rootDir, name))
      } catch (error) {
        logger.warn(`Failed to adopt unowned skill "${name}":`, error)
      }
    }
  }
}

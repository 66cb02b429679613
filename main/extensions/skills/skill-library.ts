import { cp, lstat, mkdir, realpath, stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { createLogger } from '#main/node'
import {
  compareExtensions,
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
} from '#shared/extensions'
import { portableFileName } from '#shared/files'
import type { SerialQueue } from '#shared/lib'
import {
  discard,
  inUnfinished,
  isThere,
  KnownSkills,
  locateSkillDir,
  parseSkillMd,
  putInPlace,
  RENAMED,
  readSkillDir,
  SkillFiles,
  skillFolders,
  writeRenamed,
  writeSkillMd,
} from './folders/index.ts'
import {
  archiveSkill,
  extractSkillArchive,
  fetchPackage,
  findSecret,
  skillFingerprint,
} from './packages/index.ts'
import { readForRun } from './read-for-run.ts'
import { RefusedSkillError } from './refused-skill.ts'
import { type SkillWish, selectSkillsForGoal } from './select-skills.ts'
import {
  changedContents,
  checkDescription,
  checkName,
  copiedContents,
  keptBy,
  newContents,
  remoteFacts,
} from './skill-contents.ts'

const logger = createLogger('[SkillsService]:')

/**
 * The skills of one person, as folders on the disk. What people change there by hand counts at once. One thing is done
 * after another, and each is there whole or not at all.
 */
export class SkillLibrary {
  readonly rootDir: string
  readonly #queue: SerialQueue
  readonly #files = new SkillFiles()
  readonly #known = new KnownSkills()

  /** The libraries of all people share one queue, since skills can move from one to another. */
  constructor(rootDir: string, queue: SerialQueue) {
    this.rootDir = rootDir
    this.#queue = queue
  }

  /** Lists the skills: those that are switched on first, then by their names. */
  list(): Promise<readonly SkillSummary[]> {
    return this.#run(() => this.#list())
  }

  create(input: SkillCreateInput): Promise<SkillSummary> {
    return this.#run(async () => {
      checkName(input.name)
      checkDescription(input.description)
      const name = await this.#freeName(input.name.trim())
      await this.#add(name, (folder) => writeSkillMd(folder, newContents(name, input)))
      return this.#readBack(name, 'Failed to read back the created skill.')
    })
  }

  update(change: SkillUpdate): Promise<SkillSummary> {
    return this.#run(() => this.#update(change))
  }

  /** Switches skills off. One that can't be is left out. Gives how many were. */
  disable(ids: readonly string[]): Promise<number> {
    return this.#run(async () => {
      if (ids.length === 0) return 0
      const skills = await this.#list()
      let count = 0
      for (const { id } of skills.filter((skill) => skill.enabled && ids.includes(skill.id)))
        await this.#update({ id, enabled: false }).then(
          () => count++,
          (error) => logger.warn(`Could not disable skill "${id}":`, error),
        )
      return count
    })
  }

  delete(id: string): Promise<void> {
    return this.#run(async () => {
      const skill = await this.#find(id)
      if (skill) await discard(this.rootDir, skill.name)
    })
  }

  /** Takes over somebody's skill, from a folder or a zip archive. */
  async import(path: string): Promise<SkillSummary> {
    const isFolder = (await stat(path)).isDirectory()
    if (!isFolder && !/\.zip$/i.test(path))
      throw new RefusedSkillError('notZip', 'Choose a skill folder or a .zip archive.')
    return inUnfinished(this.rootDir, async (unpacked) => {
      if (!isFolder) await extractSkillArchive(path, unpacked, 'import')
      const source = await locateSkillDir(isFolder ? await realpath(path) : unpacked)
      return this.#run(() => this.#copyFolder(source, { source: 'imported' }))
    })
  }

  /** Fetches a package of the registry and installs it. Nothing changes unless it has the checksum of its entry. */
  installFromUrl(url: string, meta: SkillRemoteMeta): Promise<InstalledSkill> {
    return inUnfinished(this.rootDir, async (folder) =>
      this.installFromBundle(await fetchPackage(url, meta.remoteChecksum, folder), meta),
    )
  }

  /**
   * Installs a zip archive, in the place of the skill with the same `remoteId`. When that is used stays as the person
   * wanted; its files are those of the archive. What the person had changed there stays as a copy.
   */
  installFromBundle(archive: string, meta: SkillRemoteMeta): Promise<InstalledSkill> {
    return inUnfinished(this.rootDir, async (unpacked) => {
      await extractSkillArchive(archive, unpacked, 'install')
      const source = await locateSkillDir(unpacked)
      return this.#run(async () => {
        const installed = meta.remoteId
          ? (await this.#list()).find(({ remoteId }) => remoteId === meta.remoteId)
          : undefined
        const remoteFingerprint = await skillFingerprint(source)
        const copy = installed && (await this.#keepChanges(installed, remoteFingerprint))
        const facts = {
          source: 'organization',
          visibility: 'organization',
          ...remoteFacts(meta),
          remoteFingerprint,
          ...(installed && keptBy(installed, meta)),
        } as const
        const skill = await this.#copyFolder(source, facts, installed?.name)
        return { ...skill, ...(copy && { changesKeptIn: copy.name }) }
      })
    })
  }

  /** Notes to which entry of the registry a skill belongs. */
  setRemoteMeta(id: string, meta: SkillRemoteMeta): Promise<SkillSummary> {
    return this.#run(async () => {
      const { dirPath } = await this.#get(id)
      const stored = await parseSkillMd(dirPath)
      await writeSkillMd(dirPath, { ...stored, name: id, ...remoteFacts(meta), updatedAt: Date.now() })
      return this.#readBack(id, 'Failed to read back the skill after stamping remote metadata.')
    })
  }

  /** Copies a skill with its files. It is used only when the person chooses it, or two would answer the same wish. */
  duplicate(id: string): Promise<SkillSummary> {
    return this.#run(async () => this.#duplicate(await this.#get(id)))
  }

  /** The skill as a zip archive, in base64. */
  exportToZip(id: string): Promise<string> {
    return this.#run(async () => (await archiveSkill((await this.#get(id)).dirPath)).toString('base64'))
  }

  /** The skill as a package for others, unless one of these secrets stands in it. */
  exportBundle(id: string, secrets: readonly string[]): Promise<SkillBundle> {
    return this.#run(async () => {
      const { dirPath } = await this.#get(id)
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
    return this.#run(async () => {
      const skills = (await this.#list()).filter(isAllowed)
      const read = selectSkillsForGoal(skills, wish).map(async (chosen) => {
        const skill = skills.find(({ id }) => id === chosen.id)
        return skill ? readForRun(skill, chosen, this.#files) : null
      })
      const settled = await Promise.allSettled(read)
      return settled.flatMap((one) => (one.status === 'fulfilled' && one.value ? [one.value] : []))
    })
  }

  getDirPath(id: string): Promise<string | null> {
    return this.#run(async () => (await this.#find(id))?.dirPath ?? null)
  }

  /** The skill's instructions; null when there are none to be read. */
  getBody(id: string): Promise<string | null> {
    return this.#run(async () => {
      const skill = await this.#find(id)
      return skill ? (await parseSkillMd(skill.dirPath)).body : null
    })
  }

  listFiles(id: string): Promise<readonly SkillFileEntry[]> {
    return this.#run(async () => {
      const skill = await this.#find(id)
      return skill ? this.#files.list(skill.dirPath) : []
    })
  }

  addFileFromPath(id: string, sourcePath: string, kind: SkillFileKind): Promise<SkillFileEntry> {
    return this.#run(async () => this.#files.addFromPath((await this.#get(id)).dirPath, sourcePath, kind))
  }

  addFileContents(id: string, name: string, kind: SkillFileKind, contents: string): Promise<SkillFileEntry> {
    return this.#run(async () => this.#files.addContents((await this.#get(id)).dirPath, name, kind, contents))
  }

  /** Null for what isn't a file of the skill. */
  resolveFilePath(id: string, relPath: string): Promise<string | null> {
    return this.#run(async () => {
      const skill = await this.#find(id)
      return skill ? this.#files.resolve(skill.dirPath, relPath) : null
    })
  }

  deleteFile(id: string, relPath: string): Promise<void> {
    return this.#run(async () => {
      const skill = await this.#find(id)
      if (skill) await this.#files.delete(skill.dirPath, relPath)
    })
  }

  #run<Result>(task: () => Promise<Result>): Promise<Result> {
    return this.#queue.run(async () => {
      await mkdir(this.rootDir, { recursive: true })
      return task()
    })
  }

  async #list(): Promise<readonly SkillSummary[]> {
    const names = await skillFolders(this.rootDir)
    return (await Promise.all(names.map((name) => this.#read(name))))
      .filter((skill) => skill !== null)
      .sort(compareExtensions)
  }

  /** However many others there are, only this one is read. */
  async #find(id: string): Promise<SkillSummary | null> {
    // Windows and macOS would open it by names that are written otherwise, too.
    return (await skillFolders(this.rootDir)).includes(id) ? this.#read(id) : null
  }

  /** Null for a folder that is no skill, or one that can't be read. */
  async #read(name: string): Promise<SkillSummary | null> {
    try {
      return await this.#known.read(join(this.rootDir, name), name)
    } catch (error) {
      logger.warn(`Skipping unreadable skill "${name}":`, error)
      return null
    }
  }

  async #get(id: string): Promise<SkillSummary> {
    const skill = await this.#find(id)
    if (!skill) throw new Error(`Skill "${id}" not found.`)
    return skill
  }

  async #readBack(name: string, problem: string): Promise<SkillSummary> {
    const skill = await readSkillDir(join(this.rootDir, name), name)
    if (!skill) throw new Error(problem)
    return skill
  }

  /** Makes a skill's folder beside the library's others, and shows it only when it is whole. */
  #add(name: string, fill: (folder: string) => Promise<void>): Promise<void> {
    return inUnfinished(this.rootDir, async (folder) => {
      await fill(folder)
      await putInPlace(this.rootDir, folder, name)
    })
  }

  async #update({ id, ...change }: SkillUpdate): Promise<SkillSummary> {
    const { dirPath, name: oldName } = await this.#get(id)
    const stored = await parseSkillMd(dirPath)
    const wanted = change.name?.trim() ?? oldName
    // Both before anything changes: a refused update must leave all as it was.
    if (wanted !== oldName) checkName(wanted)
    checkDescription(change.description ?? stored.description)

    const name = wanted === oldName ? oldName : await this.#freeName(wanted)
    const contents = changedContents(stored, name, change)
    if (name === oldName) await writeSkillMd(dirPath, contents)
    else await writeRenamed(dirPath, join(this.rootDir, name), { ...contents, displayName: undefined })
    return this.#readBack(name, 'Failed to read back the updated skill.')
  }

  #duplicate({ dirPath, source, organizationId }: SkillSummary): Promise<SkillSummary> {
    return this.#copyFolder(dirPath, {
      // What others wrote stays theirs, and what an organization wrote is allowed as long as its own skills are.
      source: source === 'marketplace' ? 'imported' : source,
      ...(source === 'organization' && { organizationId }),
      activation: DEFAULT_SKILL_ACTIVATION,
    })
  }

  /** Copies a skill that is about to be replaced, if the person changed it since it came. */
  async #keepChanges(installed: SkillSummary, next: string): Promise<SkillSummary | undefined> {
    const now = await skillFingerprint(installed.dirPath)
    return now === installed.remoteFingerprint || now === next ? undefined : this.#duplicate(installed)
  }

  async #copyFolder(
    origin: string,
    facts: Partial<SkillMdContents>,
    replacedName?: string,
  ): Promise<SkillSummary> {
    const stored = await parseSkillMd(origin)
    const wanted = stored.name || slugifySkillName(basename(origin))
    checkName(wanted)
    checkDescription(stored.description)
    const name = replacedName ?? (await this.#freeName(wanted))
    await this.#add(name, async (folder) => {
      // A link could lead to anything on this computer, and would go out again with the next export. And what looks
      // like a change of name, in capitals too on Windows and macOS, would replace what is written below.
      const belongs = async (path: string) =>
        path.toLowerCase() !== join(origin, RENAMED).toLowerCase() && !(await lstat(path)).isSymbolicLink()
      await cp(origin, folder, { recursive: true, filter: belongs })
      await writeSkillMd(folder, copiedContents(stored, name, facts))
    })
    return this.#readBack(name, 'Failed to read back the new skill.')
  }

  /** Finds one that no other skill in the folder has. */
  #freeName(name: string): Promise<string> {
    return findFreeName(
      name,
      async (free) => portableFileName(free) === free && !(await isThere(join(this.rootDir, free))),
    )
  }
}

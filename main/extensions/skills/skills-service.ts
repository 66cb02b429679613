import { mkdir, rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, renamePatiently, userBucket } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { isThere, removeUnfinished, SKILL_MD, skillFolders } from './folders/index.ts'
import { SkillLibrary } from './skill-library.ts'

const logger = createLogger('[SkillsService]:')

/** Knows whose skills are worked with now, and passes on to their library what is asked for. */
export class SkillsService {
  readonly #baseDir: string
  readonly #queue = initializeQueue()
  /** Libraries from which the leftovers of an earlier run of Norvanta are gone. */
  readonly #tidied = new Set<string>()
  #library: SkillLibrary

  constructor(baseDir: string) {
    this.#baseDir = baseDir
    this.#library = this.#libraryOf(null)
  }

  /**
   * The library of the person of now. What waits for something, such as a choice of theirs, takes it first and goes on
   * with it: whoever signs in meanwhile gets nothing that was meant for somebody else.
   */
  get library(): SkillLibrary {
    return this.#library
  }

  /** Goes on with the library of this user, who also gets the skills that belong to nobody. */
  setUser(userId: string | null): Promise<void> {
    this.#library = this.#libraryOf(userId)
    const { rootDir } = this.#library
    return this.#queue.run(async () => {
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
    return this.#library.rootDir
  }

  readonly list: SkillLibrary['list'] = () => this.#library.list()
  readonly create: SkillLibrary['create'] = (input) => this.#library.create(input)
  readonly update: SkillLibrary['update'] = (change) => this.#library.update(change)
  readonly disable: SkillLibrary['disable'] = (ids) => this.#library.disable(ids)
  readonly delete: SkillLibrary['delete'] = (id) => this.#library.delete(id)
  readonly import: SkillLibrary['import'] = (path) => this.#library.import(path)
  readonly installFromUrl: SkillLibrary['installFromUrl'] = (url, meta) =>
    this.#library.installFromUrl(url, meta)
  readonly installFromBundle: SkillLibrary['installFromBundle'] = (archive, meta) =>
    this.#library.installFromBundle(archive, meta)
  readonly setRemoteMeta: SkillLibrary['setRemoteMeta'] = (id, meta) => this.#library.setRemoteMeta(id, meta)
  readonly duplicate: SkillLibrary['duplicate'] = (id) => this.#library.duplicate(id)
  readonly exportToZip: SkillLibrary['exportToZip'] = (id) => this.#library.exportToZip(id)
  readonly exportBundle: SkillLibrary['exportBundle'] = (id, secrets) =>
    this.#library.exportBundle(id, secrets)
  readonly forRun: SkillLibrary['forRun'] = (wish, isAllowed) => this.#library.forRun(wish, isAllowed)
  readonly getDirPath: SkillLibrary['getDirPath'] = (id) => this.#library.getDirPath(id)
  readonly getBody: SkillLibrary['getBody'] = (id) => this.#library.getBody(id)
  readonly listFiles: SkillLibrary['listFiles'] = (id) => this.#library.listFiles(id)
  readonly addFileFromPath: SkillLibrary['addFileFromPath'] = (...file) =>
    this.#library.addFileFromPath(...file)
  readonly addFileContents: SkillLibrary['addFileContents'] = (...file) =>
    this.#library.addFileContents(...file)
  readonly resolveFilePath: SkillLibrary['resolveFilePath'] = (id, relPath) =>
    this.#library.resolveFilePath(id, relPath)
  readonly deleteFile: SkillLibrary['deleteFile'] = (id, relPath) => this.#library.deleteFile(id, relPath)

  #libraryOf(userId: string | null): SkillLibrary {
    return new SkillLibrary(join(this.#baseDir, userBucket(userId)), this.#queue)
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

import { cp, mkdir, readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { uniqBy } from 'es-toolkit'
import { OversizedArchiveError, UnsafeEntryError, unzip } from '#main/downloadWorker'
import { readMarkdownFile } from '#main/extensions/front-matter'
import { createLogger, localComputer, makeTemporaryFolder } from '#main/node'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { createUUID, ToldError } from '#shared/lib'
import { PROJECT_PACKAGE_FILE, PROJECT_REFERENCES_DIR } from '#shared/limits'
import { i18n } from '#shared/localization'
import { PathScope } from '#shared/path-scope'
import {
  normalizeProjectFields,
  type Project,
  type ProjectContextFile,
  type ProjectExportChoice,
  type ProjectExportSummary,
  type ProjectImportPreview,
} from '#shared/projects'
import type { ProjectsService } from '../projects/index.ts'
import { exportProject, summarizeExport } from './export-project.ts'
import { isThere, LARGEST_PACKAGE, numberedName, SKILLS_DIR } from './layout.ts'
import {
  manifestToProjectInput,
  type ParsedProjectMd,
  type ProjectImportContext,
  parseProjectMd,
  toPackageName,
} from './manifest.ts'

const logger = createLogger('[ProjectPackageIo]:')

/** Beside the files, a package has the text of its project. */
const MOST_UNPACKED = {
  entries: 100_000,
  bytes: LARGEST_PACKAGE + 1_000_000,
  refusesLinks: true,
  isForNow: true,
}
const STAGING_LIFETIME_MS = 600_000
const SKILL_FILE = 'SKILL.md'

interface IoParts {
  readonly projects: Pick<ProjectsService, 'userId' | 'get' | 'create'>
  readonly skills: {
    list(): Promise<readonly SkillSummary[]>
    import(path: string): Promise<SkillSummary>
  }
  readonly connectors: { list(): Promise<readonly McpServer[]> }
}

interface StagedImport {
  readonly root: string
  /** The package's own folder inside it. */
  readonly dir: string
  readonly parsed: ParsedProjectMd
  readonly expiresAt: number
}

const isFreeFolder = async (path: string): Promise<boolean> => {
  if (!(await isThere(path))) return true
  return readdir(path).then(
    (names) => names.length === 0,
    () => false,
  )
}

const removeFolder = (path: string): Promise<void> =>
  rm(path, { recursive: true, force: true }).catch((error: unknown) =>
    logger.warn('Could not remove a temporary folder:', error),
  )

/** What somebody has there already is theirs, and isn't what the package brings. */
const freePath = async (folder: string, wanted: string): Promise<string> => {
  let path = join(folder, wanted)
  for (let count = 2; await isThere(path); count++) path = join(folder, numberedName(wanted, count))
  return path
}

const findPackageFolder = async (root: string): Promise<string> => {
  if (await isThere(join(root, PROJECT_PACKAGE_FILE))) return root
  const entries = await readdir(root, { withFileTypes: true })
  const folders = entries.filter((entry) => entry.isDirectory() && !entry.name.startsWith('__MACOSX'))
  const folder = folders.length === 1 && folders[0] ? join(root, folders[0].name) : null
  if (folder && (await isThere(join(folder, PROJECT_PACKAGE_FILE)))) return folder
  throw new ToldError(i18n.t('common:projects.import.unknown'))
}

const hasSameName = (name: string) => (item: { readonly name: string }) =>
  item.name.toLowerCase() === name.toLowerCase()

/** Saves projects as packages, and takes them over from packages of others. */
export class ProjectPackageIo {
  readonly #parts: IoParts
  readonly #paths = new PathScope(localComputer())
  readonly #staged = new Map<string, StagedImport>()

  constructor(parts: IoParts) {
    this.#parts = parts
  }

  /** Null when there is no such project. */
  async exportSummary(id: string): Promise<ProjectExportSummary | null> {
    const project = await this.#parts.projects.get(id)
    return project && summarizeExport(project, await this.#libraries())
  }

  async exportToFile(id: string, choice: ProjectExportChoice, target: string): Promise<void> {
    const project = await this.#parts.projects.get(id)
    if (!project) throw new ToldError(i18n.t('common:projects.edit.notFound'))
    await exportProject(project, await this.#libraries(), choice, target)
  }

  /** Unpacks a package beside everything else, and tells what it would bring. */
  async preview(archive: string): Promise<ProjectImportPreview> {
    await this.#sweep()
    const root = await makeTemporaryFolder('project')
    try {
      await this.#unpack(archive, root)
      const dir = await findPackageFolder(root)
      const parsed = parseProjectMd(await readMarkdownFile(join(dir, PROJECT_PACKAGE_FILE)))
      const preview = await this.#describe(dir, parsed)
      this.#staged.set(preview.token, { root, dir, parsed, expiresAt: Date.now() + STAGING_LIFETIME_MS })
      return preview
    } catch (error) {
      await removeFolder(root)
      throw error
    }
  }

  /** Null when the package was taken over or given up already. */
  async confirm(token: string, folder: string | null): Promise<Project | null> {
    const staged = this.#take(token)
    if (!staged) return null
    try {
      return await this.#install(staged, folder)
    } finally {
      await removeFolder(staged.root)
    }
  }

  /** Gives up what the last person has looked at. */
  async forgetPerson(): Promise<void> {
    await Promise.all([...this.#staged.keys()].map((token) => this.cancel(token)))
  }

  async cancel(token: string): Promise<void> {
    const staged = this.#take(token)
    if (staged) await removeFolder(staged.root)
  }

  async #install({ dir, parsed }: StagedImport, chosen: string | null): Promise<Project> {
    const { projects, skills } = this.#parts
    const { manifest } = parsed
    const { userId } = projects
    const checkPerson = () => {
      if (projects.userId !== userId) throw new Error('Somebody else has signed in meanwhile.')
    }
    const known = new Set((await skills.list()).map(({ name }) => name))
    for (const name of await this.#carriedSkills(dir, parsed)) {
      if (known.has(name)) continue
      checkPerson()
      try {
        await skills.import(join(dir, SKILLS_DIR, name))
      } catch (error) {
        logger.warn(`Could not install bundled skill ${name}:`, error)
      }
    }
    const folder = chosen ?? (await this.#suggestFolder(manifest.displayName))
    const isNew = (await mkdir(folder, { recursive: true })) !== undefined
    try {
      const contextFiles: ProjectContextFile[] = []
      for (const { name, kind } of await this.#carriedReferences(dir, parsed)) {
        const path = await freePath(join(folder, PROJECT_REFERENCES_DIR), name)
        const options = { recursive: true, force: false, errorOnExist: true }
        await cp(join(dir, PROJECT_REFERENCES_DIR, name), path, options)
        contextFiles.push({ path, name, kind })
      }
      const { input } = manifestToProjectInput(parsed, await this.#importContext())
      checkPerson()
      return await projects.create({ ...input, workingDirectory: folder, contextFiles, isImported: true })
    } catch (error) {
      if (isNew) await removeFolder(folder)
      throw error
    }
  }

  async #unpack(archive: string, root: string): Promise<void> {
    const tooLarge = i18n.t('common:projects.import.tooLarge')
    if ((await stat(archive)).size > LARGEST_PACKAGE) throw new ToldError(tooLarge)
    try {
      await unzip(archive, root, () => {}, new AbortController().signal, MOST_UNPACKED)
    } catch (error) {
      if (error instanceof OversizedArchiveError) throw new ToldError(tooLarge, { cause: error })
      if (error instanceof UnsafeEntryError)
        throw new ToldError(i18n.t('common:projects.import.unsafe'), { cause: error })
      if (error instanceof Error && 'code' in error) throw error
      // What is wrong with the bytes of a file that is no zip helps nobody.
      throw new ToldError(i18n.t('common:projects.import.unknown'), { cause: error })
    }
  }

  async #describe(dir: string, parsed: ParsedProjectMd): Promise<ProjectImportPreview> {
    const { manifest, instructions } = parsed
    const bundledSkills = await this.#carriedSkills(dir, parsed)
    const included = new Set((await this.#carriedReferences(dir, parsed)).map(({ name }) => name))
    const { missingSkills, missingConnectors } = manifestToProjectInput(
      parsed,
      await this.#importContext(bundledSkills),
    )
    const scripts = await Promise.all(
      bundledSkills.map((name) => isThere(join(dir, SKILLS_DIR, name, 'scripts'))),
    )
    const hasScripts = scripts.includes(true)
    const { displayName, description = '' } = manifest
    // As the project would have them: others can write as much as they like.
    const shown = normalizeProjectFields({ name: displayName, description })
    return {
      token: createUUID(),
      displayName: shown.name,
      description: shown.description,
      hasInstructions: instructions !== '',
      starterPromptCount: manifest.starterPrompts?.length ?? 0,
      references: (manifest.references ?? []).map((reference) => ({
        ...reference,
        included: included.has(reference.name),
      })),
      bundledSkills,
      missingSkills,
      connectors: (manifest.connectors ?? []).map(({ name }) => ({
        name,
        matched: !missingConnectors.includes(name),
      })),
      warnings: hasScripts ? [i18n.t('common:projects.import.scripts')] : [],
      hasScripts,
      suggestedFolder: await this.#suggestFolder(manifest.displayName),
    }
  }

  /** Those whose copy is really in the package, and not elsewhere. */
  async #carriedReferences(dir: string, { manifest }: ParsedProjectMd) {
    const folder = join(dir, PROJECT_REFERENCES_DIR)
    const named = (manifest.references ?? []).filter(
      ({ name, included }) => included && this.#isBelow(folder, name),
    )
    const carried = uniqBy(named, ({ name }) => join(folder, name).toLowerCase())
    const are = await Promise.all(carried.map(({ name }) => isThere(join(folder, name))))
    return carried.filter((_reference, index) => are[index])
  }

  async #carriedSkills(dir: string, { manifest }: ParsedProjectMd): Promise<readonly string[]> {
    const folder = join(dir, SKILLS_DIR)
    const names = (manifest.skills ?? [])
      .filter(({ name, bundled }) => bundled && this.#isBelow(folder, name))
      .map(({ name }) => name)
    const are = await Promise.all(names.map((name) => isThere(join(folder, name, SKILL_FILE))))
    return names.filter((_name, index) => are[index])
  }

  #isBelow(folder: string, name: string): boolean {
    const path = join(folder, name)
    return this.#paths.isPathInside(path, folder) && !this.#paths.isPathInside(folder, path)
  }

  async #importContext(bundled: readonly string[] = []): Promise<ProjectImportContext> {
    const { skills, connectors } = await this.#libraries()
    return {
      // A skill that only comes with the package counts as there.
      skillId: (name) =>
        skills.find(hasSameName(name))?.id ?? (bundled.includes(name) ? `bundled:${name}` : undefined),
      connectorId: (name) => connectors.find(hasSameName(name))?.id,
    }
  }

  async #libraries() {
    const { skills, connectors } = this.#parts
    const [ownSkills, ownConnectors] = await Promise.all([skills.list(), connectors.list()])
    return { skills: ownSkills, connectors: ownConnectors }
  }

  async #suggestFolder(displayName: string): Promise<string> {
    const wanted = join(
      this.#paths.getDefaultNorvantaWorkDir(),
      'Projects',
      toPackageName(displayName, 'project'),
    )
    let folder = wanted
    for (let count = 2; !(await isFreeFolder(folder)); count++) folder = `${wanted}-${count}`
    return folder
  }

  #take(token: string): StagedImport | undefined {
    const staged = this.#staged.get(token)
    this.#staged.delete(token)
    return staged
  }

  async #sweep(): Promise<void> {
    const now = Date.now()
    const old = [...this.#staged].filter(([, { expiresAt }]) => expiresAt <= now)
    for (const [token] of old) await this.cancel(token)
  }
}

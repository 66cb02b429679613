import { stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { App, Shell, WebContents } from 'electron'
import { partition } from 'es-toolkit'
import { createLogger, writeFileAtomic } from '#main/node'
import { chooseToOpen, chooseToSave, type OpenDialog, type SaveDialog, showFile } from '#main/shell/computer'
import { handleIpcInvoke, ListTeller, tellWindows } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import { MAX_SKILL_FILE_SIZE, type SkillFileKind, type SkillSummary } from '#shared/extensions'
import type { ExportOutcome } from '#shared/ipc'
import { i18n } from '#shared/localization'
import { RefusedSkillError } from './refused-skill.ts'
import type { SkillsService } from './skills-service.ts'

const logger = createLogger('[SkillsChannel]')

type Windows = Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>

interface SystemParts {
  readonly app: Pick<App, 'getPath'>
  readonly dialog: OpenDialog & SaveDialog
  readonly shell: Pick<Shell, 'openPath' | 'showItemInFolder'>
  /** What must not leave this computer with a skill. */
  secrets(): Promise<readonly string[]>
}

interface Choice {
  /** Key of its text. */
  readonly title: string
  readonly properties: ('openFile' | 'openDirectory' | 'multiSelections')[]
  readonly filters?: { name: string; extensions: string[] }[]
}

const importDialogs: Readonly<Record<'folder' | 'zip', Choice>> = {
  folder: { title: 'common:skills.importFolder', properties: ['openDirectory'] },
  zip: {
    title: 'common:skills.importZip',
    properties: ['openFile'],
    filters: [{ name: 'ZIP', extensions: ['zip'] }],
  },
}

const fileDialogTitles: Readonly<Record<SkillFileKind, string>> = {
  script: 'common:skills.files.add.script',
  reference: 'common:skills.files.add.reference',
  asset: 'common:skills.files.add.asset',
}

/** Shows windows the skills of the person, and changes them for them. */
export class SkillsChannel {
  readonly #windows: Windows
  readonly #skills: SkillsService
  readonly #system: SystemParts
  readonly #list = new ListTeller<SkillSummary>()

  constructor(windows: Windows, skills: SkillsService, system: SystemParts) {
    this.#windows = windows
    this.#skills = skills
    this.#system = system
  }

  initializeListeners(): void {
    const skills = this.#skills
    handleIpcInvoke('skills-list', async (_event, known) =>
      this.#list.answer(await this.#read(skills.list(), []), known),
    )
    handleIpcInvoke('skills-create', (_event, input) => this.#change(skills.create(input)))
    handleIpcInvoke('skills-update', (_event, change) => this.#change(skills.update(change)))
    handleIpcInvoke('skills-duplicate', (_event, id) => this.#change(skills.duplicate(id)))
    handleIpcInvoke('skills-delete', (_event, id) => this.#change(skills.delete(id)))
    handleIpcInvoke('skills-disable', async (_event, ids) => {
      if ((await skills.disable(ids)) > 0) this.announce()
    })
    handleIpcInvoke('skills-import', async ({ sender }, kind) => {
      const { library } = skills
      const [path] = await this.#choose(sender, importDialogs[kind === 'folder' ? 'folder' : 'zip'])
      if (path === undefined) return null
      try {
        return await this.#change(library.import(path))
      } catch (error) {
        if (!(error instanceof RefusedSkillError)) throw error
        logger.warn('A skill was not imported:', error)
        return { problem: error.problem }
      }
    })
    handleIpcInvoke('skills-body', (_event, id) => this.#read(skills.getBody(id), null))
    handleIpcInvoke('skills-files', (_event, id) => this.#read(skills.listFiles(id), []))
    handleIpcInvoke('skills-pick-files', async ({ sender }, kind) => {
      const paths = await this.#choose(sender, {
        title: fileDialogTitles[kind] ?? fileDialogTitles.asset,
        properties: ['openFile', 'multiSelections'],
      })
      const sizes = await Promise.all(paths.map(async (path) => (await stat(path)).size))
      const [tooLarge, chosen] = partition(paths, (_, index) => (sizes[index] ?? 0) > MAX_SKILL_FILE_SIZE)
      return { paths: chosen, tooLarge: tooLarge.map((path) => basename(path)) }
    })
    handleIpcInvoke('skills-add-file', (_event, ...file) => skills.addFileFromPath(...file))
    handleIpcInvoke('skills-add-file-contents', (_event, ...file) => skills.addFileContents(...file))
    handleIpcInvoke('skills-delete-file', (_event, id, relPath) => skills.deleteFile(id, relPath))
    handleIpcInvoke('skills-open-file', async (_event, id, relPath) => {
      const path = await skills.resolveFilePath(id, relPath)
      if (path !== null) await showFile(this.#system.shell, path)
    })
    handleIpcInvoke('skills-open-folder', async (_event, id) => {
      const path = await skills.getDirPath(id)
      if (path !== null) await this.#system.shell.openPath(path)
    })
    handleIpcInvoke('skills-export', async (_event, id) => {
      const { library } = skills
      return library.exportBundle(id, await this.#system.secrets())
    })
    handleIpcInvoke('skills-install-from-url', (_event, url, meta) =>
      this.#change(skills.installFromUrl(url, meta)),
    )
    handleIpcInvoke('skills-set-remote-meta', (_event, id, meta) =>
      this.#change(skills.setRemoteMeta(id, meta)),
    )
    handleIpcInvoke('skills-save-archive', ({ sender }, id) =>
      this.#read(this.#saveArchive(sender, id), 'failed'),
    )
  }

  /** Tells both windows that the library is another one now. */
  announce(): void {
    tellWindows(this.#windows, 'skills-changed')
  }

  async #change<Result>(changing: Promise<Result>): Promise<Result> {
    const result = await changing
    this.announce()
    return result
  }

  /** Answers with something else when reading fails: who only looks at skills gets what there is. */
  async #read<Result>(reading: Promise<Result>, instead: Result): Promise<Result> {
    try {
      return await reading
    } catch (error) {
      logger.error('Skills could not be read:', error)
      return instead
    }
  }

  #choose(sender: WebContents, { title, ...rest }: Choice): Promise<readonly string[]> {
    return chooseToOpen(this.#system.dialog, sender, { ...rest, title: i18n.t(title) })
  }

  async #saveArchive(sender: WebContents, id: string): Promise<ExportOutcome> {
    const archive = Buffer.from(await this.#skills.exportToZip(id), 'base64')
    const filePath = await chooseToSave(this.#system.dialog, sender, {
      defaultPath: join(this.#system.app.getPath('documents'), `${id}.zip`),
      filters: [{ name: 'ZIP', extensions: ['zip'] }],
    })
    if (!filePath) return 'cancelled'
    await writeFileAtomic(filePath, archive)
    return 'exported'
  }
}

import { stat } from 'node:fs/promises'
import type { Shell, WebContents } from 'electron'
import { createLogger, type UserId } from '#main/node'
import { chooseToOpen, chooseToSave, type OpenDialog, type SaveDialog } from '#main/shell/computer'
import { handleIpcInvoke, ListTeller, tellWindows } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import { isProgramName } from '#shared/consent'
import { withTimeout } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { Project, ProjectExportChoice } from '#shared/projects'
import { type ProjectPackageIo, toPackageName } from '../packages/index.ts'
import type { ProjectsService } from '../projects/index.ts'

const logger = createLogger('[ProjectsChannel]')

/** A folder in the network that is away would keep people waiting for minutes. */
const LOOK_LIMIT_MS = 2000

const packageFiles = { name: 'ZIP', extensions: ['zip'] }

interface ChannelParts {
  readonly windows: Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>
  readonly projects: ProjectsService
  readonly packages: ProjectPackageIo
  readonly dialog: OpenDialog & SaveDialog
  readonly shell: Pick<Shell, 'openPath'>
}

const exists = async (path: string): Promise<boolean> => {
  try {
    await withTimeout(stat(path), LOOK_LIMIT_MS)
    return true
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    if (code === 'ENOENT' || code === 'ENOTDIR') return false
    throw error
  }
}

/** Shows windows the person's projects, and changes them for them. */
export class ProjectsChannel {
  readonly #parts: ChannelParts
  readonly #list = new ListTeller<Project>()

  constructor(parts: ChannelParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    const { projects, packages, dialog } = this.#parts
    handleIpcInvoke('projects-list', async (_event, known) => {
      const list = await projects.list().catch((error: unknown) => {
        logger.error('The projects could not be listed:', error)
        return []
      })
      return this.#list.answer(list, known)
    })
    handleIpcInvoke('projects-get', (_event, id) => projects.get(id))
    handleIpcInvoke('projects-create', (_event, input) => this.#change(projects.create(input)))
    handleIpcInvoke('projects-update', (_event, change) => this.#change(projects.update(change)))
    handleIpcInvoke('projects-delete', (_event, id) => this.#change(projects.remove(id)))
    handleIpcInvoke('projects-pick-folder', async ({ sender }, startIn) => {
      const [path] = await chooseToOpen(dialog, sender, {
        title: i18n.t('common:projects.fields.folder.choose'),
        properties: ['openDirectory', 'createDirectory'],
        ...(startIn && { defaultPath: startIn }),
      })
      return path ?? null
    })
    handleIpcInvoke('projects-check-paths', async (_event, paths) => {
      const looks = paths.map(async (path) => [path, await exists(path)] as const)
      const answers = await Promise.allSettled(looks)
      return Object.fromEntries(
        answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : [])),
      )
    })
    handleIpcInvoke('projects-open-folder', (_event, path) => this.#openFolder(path))
    handleIpcInvoke('projects-export-summary', (_event, id) => packages.exportSummary(id))
    handleIpcInvoke('projects-export', ({ sender }, id, choice) => this.#export(sender, id, choice))
    handleIpcInvoke('projects-pick-import', async ({ sender }) => {
      const [path] = await chooseToOpen(dialog, sender, {
        title: i18n.t('common:projects.import.title'),
        properties: ['openFile'],
        filters: [packageFiles],
      })
      return path ? packages.preview(path) : null
    })
    handleIpcInvoke('projects-confirm-import', async (_event, token, folder) => {
      const project = await packages.confirm(token, folder)
      if (project) this.announce()
      return project
    })
    handleIpcInvoke('projects-cancel-import', (_event, token) => packages.cancel(token))
  }

  /** Who is signed in has changed. */
  setUser(userId: UserId): void {
    const { projects, packages } = this.#parts
    if (!projects.setUser(userId)) return
    void packages.forgetPerson()
    this.announce()
  }

  /** Tells the windows that the projects have changed. */
  announce(): void {
    tellWindows(this.#parts.windows, 'projects-changed')
  }

  async #change<Result>(change: Promise<Result>): Promise<Result> {
    const result = await change
    this.announce()
    return result
  }

  async #export(sender: WebContents, id: string, choice: ProjectExportChoice): Promise<string | null> {
    const { projects, packages, dialog } = this.#parts
    const project = await projects.get(id)
    if (!project) return null
    const filePath = await chooseToSave(dialog, sender, {
      title: i18n.t('common:projects.export.action'),
      defaultPath: `${toPackageName(project.name, 'project')}.zip`,
      filters: [packageFiles],
    })
    if (!filePath) return null
    await packages.exportToFile(id, choice, filePath)
    return filePath
  }

  async #openFolder(path: string): Promise<boolean> {
    const isFolder = await withTimeout(stat(path), LOOK_LIMIT_MS).then(
      (entry) => entry.isDirectory(),
      () => false,
    )
    // A program would start, and on macOS some are folders.
    const failure =
      isFolder && !isProgramName(path) ? await this.#parts.shell.openPath(path) : 'It is no folder'
    if (failure) logger.warn('Failed to open project folder:', path, failure)
    return failure === ''
  }
}

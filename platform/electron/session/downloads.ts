import { mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { copyFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { userFolder } from '../app/paths.ts'
import { dialog } from '../system/dialog.ts'

interface Begun {
  readonly guid: string
  readonly url: string
  readonly suggestedFilename: string
}

interface Progress {
  readonly guid: string
  readonly state: 'inProgress' | 'completed' | 'canceled'
}

/** What the application hears of a file that a page wants to save. */
export interface DownloadItem {
  getURL(): string
  getFilename(): string
}

let folder = ''
/** The browser would put files where it likes, so it gets a folder of ours. */
export const downloadFolder = (): string => {
  if (folder) return folder
  folder = mkdtempSync(join(tmpdir(), 'norvanta-downloads-'))
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
  return folder
}

/** Files that pages save: they stay only where somebody says so. */
export class Downloads {
  readonly #mayBegin: (item: DownloadItem, contents: object) => boolean
  /** Whoever waits for a file gets its path, or nothing when it didn't come whole. */
  readonly #running = new Map<string, (state: Progress['state']) => void>()

  constructor(mayBegin: (item: DownloadItem, contents: object) => boolean) {
    this.#mayBegin = mayBegin
  }

  begin({ guid, url, suggestedFilename: name }: Begun, contents: object): void {
    const file = new Promise<string | undefined>((resolve) =>
      this.#running.set(guid, (state) => resolve(state === 'completed' ? take(name, guid) : undefined)),
    )
    const isAllowed = this.#mayBegin({ getURL: () => url, getFilename: () => name }, contents)
    this.#save(name, file, isAllowed).catch((error: unknown) =>
      console.error(`[session] ${name} could not be saved:`, error),
    )
  }

  follow({ guid, state }: Progress): void {
    if (state === 'inProgress') return
    this.#running.get(guid)?.(state)
    this.#running.delete(guid)
  }

  async #save(name: string, file: Promise<string | undefined>, isAllowed: boolean): Promise<void> {
    const defaultPath = join(userFolder('DOWNLOAD', 'Downloads'), name)
    const asked = isAllowed ? await dialog.showSaveDialog({ title: 'Save File', defaultPath }) : undefined
    const path = await file
    if (!path) return
    try {
      if (asked?.filePath) await copyFile(path, asked.filePath)
    } finally {
      await rm(path, { force: true })
    }
  }
}

/** The browser gives a file another name when there is one like it, so it is moved away at once. */
const take = (name: string, guid: string): string | undefined => {
  const whole = readdirSync(folder).filter(
    (file) => !file.endsWith('.crdownload') && !file.endsWith('.taken'),
  )
  const file = whole.find((one) => one === name) ?? whole[0]
  if (file === undefined) return undefined
  const path = join(folder, `${guid}.taken`)
  renameSync(join(folder, file), path)
  return path
}

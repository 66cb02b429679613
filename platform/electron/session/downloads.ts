import { EventEmitter } from 'node:events'
import { mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { copyFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { userFolder } from '../app/paths.ts'
import { runtime } from '../runtime.ts'
import { dialog } from '../system/dialog.ts'

export interface Begun {
  readonly guid: string
  readonly url: string
  readonly suggestedFilename: string
}

interface Progress {
  readonly guid: string
  readonly state: 'inProgress' | 'completed' | 'canceled'
}

type Outcome = 'completed' | 'cancelled' | 'interrupted'

interface ItemEvents {
  done: [event: object, state: Outcome]
}

/** What the application hears of a file that a page wants to save. */
export class DownloadItem extends EventEmitter<ItemEvents> {
  readonly #begun: Begun
  readonly #hasUserGesture: boolean
  savePath = ''

  constructor(begun: Begun, hasUserGesture: boolean) {
    super()
    this.#begun = begun
    this.#hasUserGesture = hasUserGesture
  }

  getURL(): string {
    return this.#begun.url
  }

  getFilename(): string {
    return this.#begun.suggestedFilename
  }

  /** Empty until somebody has chosen a place. */
  getSavePath(): string {
    return this.savePath
  }

  /** Whether somebody had just pressed something in the page. */
  hasUserGesture(): boolean {
    return this.#hasUserGesture
  }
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
  /** The paths of files that come, or nothing for one that doesn't come whole. */
  readonly #files = new Map<string, Promise<string | undefined>>()
  readonly #running = new Map<string, (state: Progress['state']) => void>()

  constructor(mayBegin: (item: DownloadItem, contents: object) => boolean) {
    this.#mayBegin = mayBegin
  }

  /** The file comes already while the application still has to hear of it. */
  expect({ guid, suggestedFilename: name }: Begun): void {
    const file = new Promise<string | undefined>((resolve) =>
      this.#running.set(guid, (state) => resolve(state === 'completed' ? take(name, guid) : undefined)),
    )
    this.#files.set(guid, file)
  }

  begin(begun: Begun, hasUserGesture: boolean, contents: object): void {
    const { guid, suggestedFilename: name } = begun
    const file = this.#files.get(guid) ?? Promise.resolve(undefined)
    this.#files.delete(guid)
    const item = new DownloadItem(begun, hasUserGesture)
    const isAllowed = this.#mayBegin(item, contents)
    if (!isAllowed)
      runtime.chromium.connection.send('Browser.cancelDownload', { guid }).catch(() => undefined)
    this.#save(item, file, isAllowed).then(
      (state) => item.emit('done', {}, state),
      (error: unknown) => {
        console.error(`[session] ${name} could not be saved:`, error)
        item.emit('done', {}, 'interrupted')
      },
    )
  }

  follow({ guid, state }: Progress): void {
    if (state === 'inProgress') return
    this.#running.get(guid)?.(state)
    this.#running.delete(guid)
  }

  async #save(item: DownloadItem, file: Promise<string | undefined>, isAllowed: boolean): Promise<Outcome> {
    const defaultPath = join(userFolder('DOWNLOAD', 'Downloads'), item.getFilename())
    const asked = isAllowed ? await dialog.showSaveDialog({ title: 'Save File', defaultPath }) : undefined
    item.savePath = asked?.filePath ?? ''
    const path = await file
    try {
      if (path && item.savePath) await copyFile(path, item.savePath)
    } finally {
      if (path) await rm(path, { force: true })
    }
    if (!item.savePath) return 'cancelled'
    return path ? 'completed' : 'interrupted'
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

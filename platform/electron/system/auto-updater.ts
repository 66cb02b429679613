import { createHash } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from '../app/app.ts'
import { eventWith } from '../lib/event.ts'

interface Release {
  readonly hash: string
  readonly file: string
  readonly version: string
}

const isNewer = (version: string, than: string): boolean => {
  const numbers = (text: string) => text.split(/[.-]/).map((part) => Number.parseInt(part, 10) || 0)
  const [ours, theirs] = [numbers(than), numbers(version)]
  const at = theirs.findIndex((part, index) => part !== (ours[index] ?? 0))
  return at >= 0 && (theirs[at] ?? 0) > (ours[at] ?? 0)
}

/** Each line of the list is a package: its hash, its file name with the version, its size. */
const newestOf = (list: string): Release | undefined =>
  list
    .split('\n')
    .flatMap((line) => {
      const [hash = '', file = ''] = line
        .replace(/^\uFEFF/, '')
        .trim()
        .split(/\s+/)
      const version = /-(\d+\.\d+\.\d+[\w.-]*?)-full\.nupkg$/i.exec(file)?.[1]
      return version ? [{ hash: hash.toLowerCase(), file, version }] : []
    })
    .reduce<Release | undefined>(
      (best, one) => (best && !isNewer(one.version, best.version) ? best : one),
      undefined,
    )

/**
 * Finds and downloads updates as the installer of Windows does. There is nothing to install into here: the
 * application only starts again.
 */
export class AutoUpdater extends EventEmitter {
  #feed = ''
  #downloaded: string | undefined
  #isBusy = false

  setFeedURL({ url }: { readonly url: string }): void {
    this.#feed = url
  }

  getFeedURL(): string {
    return this.#feed
  }

  checkForUpdates(): void {
    if (this.#isBusy) return
    this.#isBusy = true
    this.#check()
      .catch((error: unknown) => this.emit('error', error))
      .finally(() => {
        this.#isBusy = false
      })
  }

  quitAndInstall(): void {
    if (!this.#downloaded) {
      this.emit('error', new Error("No update available, can't quit and install"))
      return
    }
    this.emit('before-quit-for-update')
    console.log(`[autoUpdater] ${this.#downloaded} would be installed now`)
    app.relaunch()
    app.quit()
  }

  async #check(): Promise<void> {
    if (!this.#feed) throw new Error('Update URL is not set')
    this.emit('checking-for-update')
    const list = await fetch(`${this.#feed}/RELEASES?localVersion=${app.getVersion()}&arch=amd64`)
    const newest = list.status === 200 ? newestOf(await list.text()) : undefined
    if (!list.ok && list.status !== 404) throw new Error(`The update feed answered ${list.status}`)
    if (!newest || !isNewer(newest.version, app.getVersion())) {
      this.emit('update-not-available')
      return
    }
    this.emit('update-available')
    const url = `${this.#feed}/${newest.file}`
    const answer = await fetch(url)
    if (!answer.ok) throw new Error(`The update could not be downloaded: ${answer.status}`)
    const data = Buffer.from(await answer.arrayBuffer())
    if (createHash('sha1').update(data).digest('hex') !== newest.hash)
      throw new Error('The update is damaged')
    const folder = join(app.getPath('userData'), 'updates')
    await mkdir(folder, { recursive: true })
    this.#downloaded = join(folder, newest.file)
    await writeFile(this.#downloaded, data)
    this.emit('update-downloaded', eventWith({}), '', newest.version, new Date(), url)
  }
}

export const autoUpdater = new AutoUpdater()

import { createHash } from 'node:crypto'
import { readdir, readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'

interface Release {
  readonly version: string
  readonly file: string
}

/** The packages of Windows and of macOS: "norvanta-4.7.0-full.nupkg" and "norvanta-4.7.0.zip". */
const packageName = /-(\d+\.\d+\.\d+)(?:-full\.nupkg|\.zip)$/

export const isNewer = (version: string, than: string): boolean =>
  version.localeCompare(than, 'en', { numeric: true }) > 0

/** The packages of one system: whatever lies in its folder. Putting a file there publishes it. */
export class Releases {
  readonly #folder: string

  constructor(folder: string) {
    this.#folder = folder
  }

  /** The newest first. */
  async all(): Promise<Release[]> {
    const files = await readdir(this.#folder).catch(() => [])
    return files
      .flatMap((file) => {
        const version = packageName.exec(file)?.[1]
        return version ? [{ version, file }] : []
      })
      .sort((a, b) => (isNewer(a.version, b.version) ? -1 : 1))
  }

  /** Only what is published can be asked for, so no name leads out of the folder. */
  async read(file: string): Promise<Buffer | null> {
    const isPublished = (await this.all()).some((release) => release.file === file)
    return isPublished ? readFile(join(this.#folder, file)) : null
  }

  async dateOf({ file }: Release): Promise<Date> {
    return (await stat(join(this.#folder, file))).mtime
  }

  /** The list that the installer of Windows reads: hash, name and size of each package. */
  async list(): Promise<string> {
    const lines = (await this.all()).map(async ({ file }) => {
      const content = await readFile(join(this.#folder, file))
      return `${createHash('sha1').update(content).digest('hex').toUpperCase()} ${file} ${content.length}`
    })
    return (await Promise.all(lines)).join('\n')
  }
}

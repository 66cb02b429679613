import { readFile, rm, stat, writeFile } from 'node:fs/promises'
import type { IncomingHttpHeaders } from 'node:http'

/** Says of which version of which file a download holds the beginning. */
interface Origin {
  readonly address: string
  readonly version: string
}

/** An address changes its query from one catalogue to the next, as when it is signed anew. */
const addressOf = ({ origin, pathname }: URL) => origin + pathname

/** Only marks that stand for the very same bytes count. */
const versionOf = ({ etag, 'last-modified': modified }: IncomingHttpHeaders): string | null =>
  etag && !etag.startsWith('W/') ? etag : (modified ?? null)

/**
 * The beginning of a file, with a note beside it of where it comes from: the host may replace the file between
 * two tries, and a mix of both versions would have the right size.
 */
export class PartialFile {
  readonly path: string
  readonly #notePath: string

  constructor(path: string) {
    this.path = path
    this.#notePath = `${path}.origin`
  }

  async size(): Promise<number> {
    return (await stat(this.path).catch(() => null))?.size ?? 0
  }

  /** What a server needs to go on where the file ends; null when it has to be fetched from its beginning. */
  async resumeHeaders(url: URL): Promise<{ readonly Range: string; readonly 'If-Range': string } | null> {
    const size = await this.size()
    const origin = size > 0 ? await this.#readOrigin() : null
    return origin?.address === addressOf(url) ? { Range: `bytes=${size}-`, 'If-Range': origin.version } : null
  }

  /** Whether an answer with the rest of a file is about the version that the beginning is from. */
  async isContinuedBy(headers: IncomingHttpHeaders): Promise<boolean> {
    const version = versionOf(headers)
    return version === null || version === (await this.#readOrigin())?.version
  }

  /** Makes room for a file that is fetched from its beginning. */
  async begin(url: URL, headers: IncomingHttpHeaders): Promise<void> {
    await this.delete()
    const version = versionOf(headers)
    const origin: Origin | null = version ? { address: addressOf(url), version } : null
    if (origin) await writeFile(this.#notePath, JSON.stringify(origin))
  }

  /** The file goes first: a note without a file does no harm. */
  async delete(): Promise<void> {
    await rm(this.path, { force: true })
    await this.forgetOrigin()
  }

  async forgetOrigin(): Promise<void> {
    await rm(this.#notePath, { force: true })
  }

  async #readOrigin(): Promise<Origin | null> {
    try {
      return JSON.parse(await readFile(this.#notePath, 'utf8'))
    } catch {
      return null
    }
  }
}

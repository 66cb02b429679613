import { createWriteStream } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, resolve, sep } from 'node:path'
import { Transform } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { type Entry, getFileNameLowLevel, openPromise, type ZipFile } from 'yauzl'
import type { Report } from './transfer.ts'

const REPORT_INTERVAL_MS = 1000
const PRIVATE_FILE = 0o644
const EXECUTABLE_FILE = 0o755
const EXECUTE_BITS = 0o111
const KIND_BITS = 0o170000
const LINK = 0o120000

/** Names are read here, as the library would refuse some without telling which. */
const nameOf = ({ generalPurposeBitFlag, fileNameRaw, extraFields }: Entry): string =>
  getFileNameLowLevel(generalPurposeBitFlag, fileNameRaw, extraFields, false)

const open = (archive: string): Promise<ZipFile> => openPromise(archive, { decodeStrings: false })

/** What the index of an archive says of it. Nothing for one that can't be read. */
const announcedSize = async (archive: string) => {
  let [entries, bytes] = [0, 0]
  try {
    for await (const entry of (await open(archive)).eachEntry()) {
      entries++
      bytes += entry.uncompressedSize
    }
  } catch {
    // Unpacking it tells what is wrong.
  }
  return { entries, bytes }
}

/** An entry of an archive leads out of the folder into which it is unpacked. */
export class UnsafeEntryError extends Error {}
/** An archive holds more than was allowed: a small one can unpack to any size. */
export class OversizedArchiveError extends Error {}

interface UnzipOptions {
  readonly entries: number
  readonly bytes: number
  /** An archive with links is refused: they could lead anywhere. */
  readonly refusesLinks?: boolean
  /** The files are copied from there, and nobody has to wait until each is safe from a power cut. */
  readonly isForNow?: boolean
}
const unlimited: UnzipOptions = { entries: Number.POSITIVE_INFINITY, bytes: Number.POSITIVE_INFINITY }

/** Unpacks an archive file by file. Fails with an entry that would leave the folder. */
export const unzip = async (
  archive: string,
  folder: string,
  report: Report,
  signal: AbortSignal,
  options = unlimited,
): Promise<void> => {
  const announced = await announcedSize(archive)
  const checkSize = (entries: number, bytes: number) => {
    if (bytes > options.bytes) throw new OversizedArchiveError(`More than ${options.bytes} bytes`)
    if (entries > options.entries) throw new OversizedArchiveError(`More than ${options.entries} entries`)
  }
  // Before minutes are spent on it. The index may be wrong, so what comes out is counted, too.
  checkSize(announced.entries, announced.bytes)
  const root = resolve(folder)
  let extracted = 0
  let entries = 0
  let reportedAt = Number.NEGATIVE_INFINITY
  const tell = (bytes: number) => {
    extracted += bytes
    checkSize(entries, extracted)
    if (performance.now() - reportedAt < REPORT_INTERVAL_MS) return
    reportedAt = performance.now()
    const share = announced.bytes > 0 ? Math.round((extracted / announced.bytes) * 100) : null
    const progress = share === null ? null : Math.min(share, 99)
    report({ status: 'extracting', progress })
  }

  const zip = await open(archive)
  for await (const entry of zip.eachEntry()) {
    signal.throwIfAborted()
    checkSize(++entries, extracted)
    const name = nameOf(entry)
    const target = resolve(root, name)
    // Archives made on Unix keep a file's kind and rights in the upper half.
    const mode = entry.externalFileAttributes >>> 16
    if (!target.startsWith(root + sep) || (options.refusesLinks && (mode & KIND_BITS) === LINK))
      throw new UnsafeEntryError(`Unsafe zip entry: ${name}`)
    if (name.endsWith('/')) {
      await mkdir(target, { recursive: true })
      tell(0)
      continue
    }
    await mkdir(dirname(target), { recursive: true })
    const isProgram = (mode & EXECUTE_BITS) !== 0
    const meter = new Transform({
      transform(data: Buffer, _encoding, done) {
        try {
          tell(data.length)
          done(null, data)
        } catch (error) {
          done(error as Error)
        }
      },
    })
    // A power cut must not leave a program or a model that is only partly there.
    const output = createWriteStream(target, {
      mode: isProgram ? EXECUTABLE_FILE : PRIVATE_FILE,
      flush: !options.isForNow,
    })
    await pipeline(await zip.openReadStreamPromise(entry), meter, output, { signal })
  }
}

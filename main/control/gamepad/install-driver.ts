import { createHash } from 'node:crypto'
import { createReadStream, createWriteStream } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { ToolRunner } from '#main/node'

const INSTALLER = 'drivers/ViGEmBus_1.22.0_x64_x86_arm64.exe'
/** Somebody has to click through it. */
const INSTALL_TIMEOUT_MS = 30 * 60_000

export interface DriverSource {
  /** The download host, without a trailing "/". */
  readonly url: string
  /** SHA-256 of the installer, in hexadecimal. */
  readonly digest: string | null
}

const digestOf = async (file: string): Promise<string> => {
  const hash = createHash('sha256')
  await pipeline(createReadStream(file), hash)
  return hash.digest('hex')
}

const download = async (url: string, file: string): Promise<void> => {
  const response = await fetch(url)
  if (!response.ok || !response.body)
    throw new Error(`The driver's installer can't be fetched: ${response.status}`)
  await pipeline(response.body as AsyncIterable<Uint8Array>, createWriteStream(file))
}

/** Fetches the driver's installer and runs it, only if it is the one that was made for us. */
export const installDriver = async ({ url, digest }: DriverSource, run: ToolRunner): Promise<void> => {
  if (!digest) throw new Error("The configuration doesn't say what the driver's installer must be")
  const folder = join(tmpdir(), 'norvanta')
  const file = join(folder, 'ViGEmBus_installer.exe')
  await mkdir(folder, { recursive: true })
  try {
    await download(`${url}/${INSTALLER}`, file)
    if ((await digestOf(file)) !== digest.toLowerCase())
      throw new Error("The driver's installer isn't genuine")
    await run(file, [], INSTALL_TIMEOUT_MS)
  } finally {
    await rm(file, { force: true })
  }
}

import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { downloadWithResume } from '#main/downloads'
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

/** Fetches the driver's installer and runs it, only if it is the one that was made for us. */
export const installDriver = async ({ url, digest }: DriverSource, run: ToolRunner): Promise<void> => {
  if (!digest) throw new Error("The configuration doesn't say what the driver's installer must be")
  const folder = join(tmpdir(), 'norvanta')
  const fileName = 'ViGEmBus_installer.exe'
  const file = join(folder, fileName)
  try {
    await downloadWithResume({ url: `${url}/${INSTALLER}`, folder, fileName, sha256: digest })
    await run(file, [], INSTALL_TIMEOUT_MS)
  } finally {
    await rm(file, { force: true })
  }
}

import { execFile } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { removeFolder } from '#shared/lib/testing'

const run = promisify(execFile)

/** Has LibreOffice open documents and save them in another format. It starts once for all of them. */
export const convertDocuments = async (
  files: readonly string[],
  format: string,
  folder: string,
): Promise<void> => {
  const profile = mkdtempSync(join(tmpdir(), 'norvanta-office-'))
  try {
    const settings = `-env:UserInstallation=file://${profile}`
    await run('soffice', [settings, '--headless', '--convert-to', format, '--outdir', folder, ...files])
  } finally {
    removeFolder(profile)
  }
}

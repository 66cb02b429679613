import { execFile, spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { removeFolder } from '#shared/lib/testing'
import { eventually, type Norvanta } from './norvanta.ts'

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

const names = ['office', 'table', 'text'].map(
  (name) => `xmlns:${name}="urn:oasis:names:tc:opendocument:xmlns:${name}:1.0"`,
)

/** Opens a letter in LibreOffice's own window, with the caret at its start. */
export const openDocument = async (norvanta: Norvanta, body: string) => {
  const file = join(norvanta.folder, 'essay.fodt')
  const type = 'office:mimetype="application/vnd.oasis.opendocument.text"'
  writeFileSync(
    file,
    `<?xml version="1.0" encoding="UTF-8"?>\n<office:document ${names.join(' ')} office:version="1.3" ${type}><office:body><office:text>${body}</office:text></office:body></office:document>`,
  )
  const settings = `-env:UserInstallation=file://${join(norvanta.folder, 'office')}`
  const program = spawn('soffice', [settings, '--norestore', '--nologo', file], {
    env: { ...process.env, ...norvanta.screen, SAL_USE_VCLPLUGIN: 'gtk3' },
    stdio: 'ignore',
    // It runs in processes of its own, which end together.
    detached: true,
  })
  const onScreen = (...command: [string, ...string[]]) => norvanta.onScreen(...command).catch(() => '')
  await eventually('The letter in front', async () => {
    await onScreen('wmctrl', '-a', 'essay.fodt')
    return (await onScreen('xdotool', 'getactivewindow', 'getwindowname')).startsWith('essay.fodt')
  })
  await norvanta.isInFront('libreoffice-writer')
  return {
    /** Saves it, and reads what its lines say. */
    async paragraphs(): Promise<readonly string[]> {
      const before = statSync(file).mtimeMs
      await norvanta.onScreen('xdotool', 'key', 'ctrl+s')
      const text = await eventually('The saved letter', () => {
        const isSaved = statSync(file).mtimeMs > before
        const saved = readFileSync(file, 'utf8').trimEnd()
        return isSaved && saved.endsWith('</office:document>') ? saved : null
      })
      const lines = text.matchAll(/<text:(p|h)\b[^>]*?(?:\/>|>(.*?)<\/text:\1>)/gs)
      return [...lines].map(([, , line = '']) => line.replace(/<text:s\/>/g, ' ').replace(/<[^>]+>/g, ''))
    },
    close: () => program.pid !== undefined && process.kill(-program.pid),
  }
}

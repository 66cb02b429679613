import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { BrowserWindow } from 'electron'
import { makeTemporaryFolder } from '#main/node'
import { timeLimit, unlessAborted } from '#shared/lib'

const LIMIT_MS = 60_000
/**
 * By its structure a screen reader finds its way through a PDF. For a table of thousands of rows that makes the file
 * twenty times as large, and all windows wait for seconds.
 */
const MOST_ELEMENTS_WITH_STRUCTURE = 10_000

/**
 * Prints a page that was made here into a PDF, in a window that nobody sees. The page runs no script, and its own
 * policy lets it load nothing.
 */
export const printPage = async (html: string, signal: AbortSignal): Promise<Uint8Array> => {
  signal.throwIfAborted()
  const hasStructure = html.split('</', MOST_ELEMENTS_WITH_STRUCTURE).length < MOST_ELEMENTS_WITH_STRUCTURE
  // A long document doesn't fit into an address.
  const folder = await makeTemporaryFolder('print')
  const window = new BrowserWindow({
    show: false,
    skipTaskbar: true,
    focusable: false,
    webPreferences: { sandbox: true, javascript: false, partition: 'norvanta-printing' },
  })
  try {
    window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
    const file = join(folder, 'document.html')
    // Otherwise every cell would be told to the programs by which people use the screen, which can't see this window.
    const page = hasStructure ? html : html.replace('<body>', '<body inert>')
    await writeFile(file, page, { mode: 0o600 })
    const limit = AbortSignal.any([signal, timeLimit(LIMIT_MS)])
    const print = async () => {
      await window.loadFile(file)
      return window.webContents.printToPDF({
        printBackground: true,
        preferCSSPageSize: true,
        generateTaggedPDF: hasStructure,
        generateDocumentOutline: hasStructure,
      })
    }
    const pdf = await unlessAborted(limit, print())
    signal.throwIfAborted()
    if (!pdf) throw new Error('The document takes too long to print.')
    return new Uint8Array(pdf)
  } finally {
    if (!window.isDestroyed()) window.destroy()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  }
}

import { stat } from 'node:fs/promises'
import { fileExtension } from '#shared/files'

/** What Windows and macOS run when it is opened. */
const programEndings: ReadonlySet<string> = new Set(
  'app appref-ms bat cmd com command cpl desktop exe hta inf jar js jse lnk msc msi msp pif pkg ps1 py pyw reg scf scr sh terminal tool url vb vbe vbs workflow ws wsf wsh'.split(
    ' ',
  ),
)

/** Whether opening this file would run something instead of showing it. */
export const isProgramFile = async (path: string): Promise<boolean> => {
  const ending = fileExtension(path).toLowerCase().replace(/^\./, '')
  if (programEndings.has(ending)) return true
  const file = await stat(path).catch(() => null)
  // Elsewhere than on Windows any file can be marked as a program, whatever it is called.
  return !ending && file !== null && file.isFile() && (file.mode & 0o111) !== 0
}

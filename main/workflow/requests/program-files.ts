import { stat } from 'node:fs/promises'
import { fileExtension } from '#shared/files'

/** What Windows and macOS run when it is opened, or what leads them to something that they run. */
const programEndings: ReadonlySet<string> = new Set(
  'app appref-ms bat cmd com command cpl desktop exe fileloc hta inetloc inf jar js jse lnk msc msi msp pif pkg ps1 py pyw reg scf scr sh terminal tool url vb vbe vbs webloc workflow ws wsf wsh'.split(
    ' ',
  ),
)

/** As Windows reads it: a name may be nothing but its ending, and dots and blanks behind it don't count. */
const endingOf = (path: string): string => /\.([^./\\]+)[. ]*$/.exec(path)?.[1]?.trimEnd().toLowerCase() ?? ''

/** Whether opening this file would run something instead of showing it. */
export const isProgramFile = async (path: string): Promise<boolean> => {
  if (programEndings.has(endingOf(path))) return true
  const file = await stat(path).catch(() => null)
  // Elsewhere than on Windows any file can be marked as a program, whatever it is called.
  return !fileExtension(path) && file !== null && file.isFile() && (file.mode & 0o111) !== 0
}

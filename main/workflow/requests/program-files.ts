import { stat } from 'node:fs/promises'
import { fileExtension } from '#shared/files'

/** What Windows and macOS run when it is opened, or what leads them to something that they run. */
const programEndings: ReadonlySet<string> = new Set(
  'app appinstaller application appref-ms bat chm cmd com command cpl desktop diagcab exe fileloc gadget hta inetloc inf jar jnlp js jse lnk mpkg msc msi msp pif pkg pl ps1 py pyc pyw pyz pyzw rb reg scf scr settingcontent-ms sh terminal tool url vb vbe vbs webloc workflow ws wsc wsf wsh xbap xll'.split(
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

import { win32 } from 'node:path'

/** What tells a package of the Windows Store from an ordinary installation. */
export interface Runtime {
  readonly platform: NodeJS.Platform
  readonly execPath: string
  /** What the framework itself says. */
  readonly windowsStore?: boolean
}

export const isMsixPackage = ({ platform, execPath, windowsStore }: Runtime): boolean =>
  platform === 'win32' && (windowsStore === true || execPath.toLowerCase().includes('\\windowsapps\\'))

/** "Name_Version_Architecture_Resource_Publisher" in the path gives the family "Name_Publisher". */
export const getPackageFamilyNameFromExePath = (execPath: string): string | null => {
  const folders = execPath.split(/[\\/]/)
  const packageFolder = folders[folders.findIndex((name) => name.toLowerCase() === 'windowsapps') + 1]
  const pieces = packageFolder?.split('_') ?? []
  const [name, , , , publisher] = pieces
  return pieces.length === 5 && name && publisher ? `${name}_${publisher}` : null
}

/** Where Windows really keeps what a Store package writes to the roaming application data. */
export const getMsixUserDataPath = (
  execPath: string,
  localAppData: string | undefined,
  folderName: string | undefined,
): string | null => {
  const family = getPackageFamilyNameFromExePath(execPath)
  if (!family || !localAppData || !folderName) return null
  return win32.join(localAppData, 'Packages', family, 'LocalCache', 'Roaming', folderName)
}

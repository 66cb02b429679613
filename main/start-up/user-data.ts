import { join } from 'node:path'
import type { App } from 'electron'
import { getMsixUserDataPath, isMsixPackage, type Runtime } from '#main/node'
import { getDesktopEnvironmentIdentity } from '#shared/build'

/**
 * The folder of this build's data, or null where the framework's own choice is right: for the production
 * build, and when somebody named a folder on the command line.
 */
export const userDataFolder = (
  app: Pick<App, 'commandLine' | 'getPath' | 'getName'>,
  runtime: Runtime & { readonly env: Partial<Record<string, string>> },
): string | null => {
  if (app.commandLine.hasSwitch('user-data-dir')) return null
  const { userDataDirectory } = getDesktopEnvironmentIdentity()
  // The framework and the programs that we start must mean the same folder.
  const inPackage = isMsixPackage(runtime)
    ? getMsixUserDataPath(runtime.execPath, runtime.env.LOCALAPPDATA, userDataDirectory ?? app.getName())
    : null
  return inPackage ?? (userDataDirectory ? join(app.getPath('appData'), userDataDirectory) : null)
}

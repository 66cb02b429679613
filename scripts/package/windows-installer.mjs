/** Makes the installer for Windows, and beside it what the update feed offers. */
import { copyFileSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { fetchedPackage } from '../lib/fetched-package.mjs'
import { root } from '../lib/paths.mjs'
import { windowsSignature } from './installed-build.mjs'

const TOOLS_VERSION = '5.4.4'

/**
 * Gives the installer.
 * @param {string} build
 * @param {import('#shared/build').DesktopEnvironmentIdentity} identity
 * @param {Pick<import('./installed-build.mjs').Target, 'arch' | 'folder'>} target
 */
export const makeWindowsInstaller = async (
  build,
  { environment, installerName, displayName },
  { arch, folder },
) => {
  const tools = fetchedPackage('electron-winstaller', TOOLS_VERSION)
  if (!tools) throw new Error('The tools for it could not be fetched')
  // Its install script would do that.
  for (const ending of ['exe', 'dll'])
    copyFileSync(join(tools, 'vendor', `7z-${process.arch}.${ending}`), join(tools, 'vendor', `7z.${ending}`))
  const { createWindowsInstaller } = createRequire(import.meta.url)(tools)
  const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  const published = join(folder, 'updates', environment, `win32_${arch}`)
  const installer = `${installerName}-${version}.exe`
  await createWindowsInstaller({
    appDirectory: build,
    outputDirectory: published,
    name: installerName,
    title: displayName,
    authors: displayName,
    exe: `${displayName}.exe`,
    setupExe: installer,
    setupIcon: join(root, 'assets/icon.ico'),
    noMsi: true,
    noDelta: true,
    ...windowsSignature(),
  })
  return join(published, installer)
}

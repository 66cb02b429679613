/**
 * Makes the installed builds of all flavours for this computer's system. `npm run package -- beta` makes only
 * that one.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './lib/paths.mjs'
import { runScript, SetUpError, setUp } from './lib/set-up.mjs'

await runScript(async () => {
  const { platform: system, arch } = process
  if ((system !== 'win32' && system !== 'darwin') || (arch !== 'x64' && arch !== 'arm64'))
    throw new SetUpError('Installed builds are made on the system that they are for: Windows or macOS.')

  await setUp()
  const { runnerImport } = await import('vite')
  /** @type {{module: typeof import('#shared/build')}} */
  const { module: table } = await runnerImport(join(root, 'shared/build/index.ts'))
  const { configurationOf, makeInstalledBuild } = await import('./package/installed-build.mjs')
  const { packMacUpdate } = await import('./package/mac-update.mjs')
  const { makeWindowsInstaller } = await import('./package/windows-installer.mjs')

  const names = process.argv.slice(2)
  const unknown = names.filter((name) => !table.flavourNames.includes(name))
  if (unknown.length > 0)
    throw new SetUpError(`No flavour "${unknown.join('", "')}". There are: ${table.flavourNames.join(', ')}.`)
  for (const name of names.length > 0 ? names : table.flavourNames) {
    const identity = table.getDesktopEnvironmentIdentity(name)
    const target = { system, arch, folder: join(root, 'dist/packages') }
    const { build } = await makeInstalledBuild(identity, target)
    console.log(`${identity.displayName}: ${build}`)
    if (system === 'darwin') console.log(`Its update: ${await packMacUpdate(build, identity, target)}`)
    else
      try {
        console.log(`Its installer: ${await makeWindowsInstaller(build, identity, target)}`)
      } catch (error) {
        console.warn('No installer could be made of it, nor an update:', error)
      }
    const configuration = configurationOf(name)
    if (!existsSync(configuration))
      console.warn(`It knows no cloud but one on the same computer, since there is no ${configuration}`)
  }
})

/** Turns off what lets others use Norvanta's program for theirs, with all that people have allowed Norvanta. */
import { join } from 'node:path'
import { FuseV1Options, FuseVersion, flipFuses } from '@electron/fuses'

/**
 * Electron's switches are part of its program, so this comes before the signature.
 * @param {string} folder Where the framework was unpacked.
 * @param {import('./application-folder.mjs').System} system
 */
export const setElectronSwitches = (folder, system) =>
  flipFuses(join(folder, system === 'darwin' ? 'Electron.app' : 'electron.exe'), {
    version: FuseVersion.V1,
    // With this switch Norvanta's program runs any script as Node does, which skills need. On a Mac every other program
    // could use it to hear people and to press keys, since they have allowed Norvanta to. Builds for macOS therefore
    // bring Node's own program. Windows has no such permissions, so its builds are spared those 40 MB.
    [FuseV1Options.RunAsNode]: system === 'win32',
    [FuseV1Options.EnableNodeOptionsEnvironmentVariable]: false,
    [FuseV1Options.EnableNodeCliInspectArguments]: false,
    [FuseV1Options.EnableEmbeddedAsarIntegrityValidation]: true,
    [FuseV1Options.OnlyLoadAppFromAsar]: true,
  })

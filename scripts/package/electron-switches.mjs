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
    // Skills bring scripts for Node, which may start further ones themselves.
    [FuseV1Options.RunAsNode]: true,
    [FuseV1Options.EnableNodeOptionsEnvironmentVariable]: false,
    [FuseV1Options.EnableNodeCliInspectArguments]: false,
    [FuseV1Options.EnableEmbeddedAsarIntegrityValidation]: true,
    [FuseV1Options.OnlyLoadAppFromAsar]: true,
  })

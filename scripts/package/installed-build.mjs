/** Makes the installed build of one flavour: the framework's program with ours inside. */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { packager } from '@electron/packager'
import { root } from '../lib/paths.mjs'
import { makeApplicationFolder } from './application-folder.mjs'
import { setElectronSwitches } from './electron-switches.mjs'
import { writeLicenses } from './licenses.mjs'
import { usageDescriptionIn, writeTranslations } from './mac-permissions.mjs'
import { nodePackageFor } from './node-program.mjs'

/**
 * @typedef {object} Target
 * @property {import('./application-folder.mjs').System} system
 * @property {'x64' | 'arm64'} arch
 * @property {string} folder Where builds are made.
 * @property {string} [electronFolder] Holds archives of the framework; without it they are fetched.
 * @property {string} [nodePackage] Holds Node for macOS; without it that is fetched.
 */

/** Programs signed by nobody don't start on Apple's own processors; "-" signs them without a name. */
const signature = () => {
  const { NORVANTA_SIGNING_IDENTITY: identity = '-', NORVANTA_NOTARY_PROFILE: keychainProfile } = process.env
  const isNamed = identity !== '-'
  return {
    osxSign: {
      identity,
      identityValidation: isNamed,
      continueOnError: false,
      optionsForFile: () => ({
        entitlements: join(import.meta.dirname, 'entitlements.plist'),
        // Under it a program loads no library of somebody else, and without a name everybody is.
        hardenedRuntime: isNamed,
        // Only a name is worth asking Apple for the time.
        ...(!isNamed && { timestamp: 'none' }),
      }),
    },
    ...(isNamed && keychainProfile && { osxNotarize: { keychainProfile } }),
  }
}

/**
 * Who signs builds for Windows, as the signing tool's own variables name it: a certificate's file, one that lies
 * elsewhere, or a script that does it. Nothing when none is set.
 */
export const windowsSignature = () => {
  const names = ['WINDOWS_CERTIFICATE_FILE', 'WINDOWS_SIGN_WITH_PARAMS', 'WINDOWS_SIGN_HOOK_MODULE_PATH']
  return names.some((name) => process.env[name]) ? { windowsSign: { continueOnError: false } } : {}
}

/** Where the configuration of a flavour's installed build is expected. @param {string} flavour */
export const configurationOf = (flavour) => join(root, 'resources', flavour, 'config.json')

/**
 * Gives the folder of the finished build, and that of what went into its archive.
 * @param {import('#shared/build').DesktopEnvironmentIdentity} identity
 * @param {Target} target
 */
export const makeInstalledBuild = async (identity, { system, arch, folder, electronFolder, nodePackage }) => {
  const { environment, displayName, appId, deepLinkScheme, legacyDeepLinkSchemes = [] } = identity
  const application = join(folder, 'applications', environment)
  await makeApplicationFolder(identity, system, application)

  const beside = ['assets', 'knowledge', 'resources/llama', 'resources/whisper'].map((name) =>
    join(root, name),
  )
  const node = system === 'darwin' ? [nodePackage ?? nodePackageFor(arch)] : []
  const licenses = writeLicenses(application, node, join(folder, 'licenses.txt'))
  const translations = system === 'darwin' ? writeTranslations(join(folder, 'translations')) : []
  const { version } = JSON.parse(readFileSync(join(root, 'node_modules/electron/package.json'), 'utf8'))
  const [build = ''] = await packager({
    dir: application,
    out: folder,
    overwrite: true,
    quiet: true,
    // The folder holds only what is needed.
    prune: false,
    ignore: [/\.(?:map|stamp)$/, /\/packages-[^/]+\.json$/],
    platform: system,
    afterExtract: [async ({ buildPath }) => void (await setElectronSwitches(buildPath, system))],
    arch,
    electronVersion: version,
    ...(electronFolder && { electronZipDir: electronFolder }),
    name: displayName,
    appBundleId: appId,
    icon: join(root, 'assets', system === 'darwin' ? 'icon.icns' : 'icon.ico'),
    // What the system itself has to read lies outside.
    asar: { unpack: '*.{node,dll,dylib,ps1}', unpackDir: 'node_modules/@img' },
    extraResource: [
      ...[...beside, licenses, ...translations, configurationOf(environment)].filter((path) =>
        existsSync(path),
      ),
      ...node.map((path) => join(path, 'bin/node')),
    ],
    protocols: [{ name: displayName, schemes: [deepLinkScheme, ...legacyDeepLinkSchemes] }],
    usageDescription: usageDescriptionIn('en'),
    ...(system === 'win32' && windowsSignature()),
    ...(process.platform === 'darwin' && system === 'darwin' && signature()),
  })
  return { build, application }
}

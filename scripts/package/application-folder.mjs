/** Gathers what goes into the archive of an installed build: our programs, and the packages that they load. */
import { cpSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { buildAll, productPackages } from '../build.mjs'
import { root } from '../lib/paths.mjs'

/** @typedef {'win32' | 'darwin'} System */

/** @param {string} folder */
const manifestOf = (folder) => JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))

/** Some packages are for one system only. @type {Readonly<Record<string, System>>} */
const systems = {
  '@nut-tree-fork/libnut-darwin': 'darwin',
  '@nut-tree-fork/libnut-win32': 'win32',
  vigemclient: 'win32',
}

/**
 * The folders of these packages and of all that they need, found as Node finds them.
 * @param {readonly string[]} names
 */
const packageFolders = (names) => {
  /** @type {Set<string>} */
  const folders = new Set()
  /** @param {string} name @param {string} from @param {boolean} isOptional */
  const add = (name, from, isOptional) => {
    let at = from
    while (at !== root && !existsSync(join(at, 'node_modules', name, 'package.json'))) at = dirname(at)
    const folder = join(at, 'node_modules', name)
    if (folders.has(folder) || (isOptional && !existsSync(folder))) return
    folders.add(folder)
    const { dependencies = {}, optionalDependencies = {} } = manifestOf(folder)
    for (const needed of Object.keys({ ...dependencies, ...optionalDependencies }))
      add(needed, folder, needed in optionalDependencies)
  }
  const { optionalDependencies } = manifestOf(root)
  for (const name of names) add(name, root, name in optionalDependencies)
  // A module of our own, which reads and clicks other programs.
  add('norvanta_accessibility', root, true)
  return folders
}

/**
 * @param {import('#shared/build').DesktopEnvironmentIdentity} identity
 * @param {System} system
 * @param {string} folder Where it is made; what was built there before is used again.
 */
export const makeApplicationFolder = async ({ environment, displayName }, system, folder) => {
  mkdirSync(folder, { recursive: true })
  const output = { folder: join(folder, 'dist'), flavour: environment }
  await buildAll(['main', 'preload', 'renderer', 'web-page'], output)

  rmSync(join(folder, 'node_modules'), { recursive: true, force: true })
  for (const source of packageFolders(productPackages.filter((name) => (systems[name] ?? system) === system)))
    cpSync(source, join(folder, relative(root, source)), {
      recursive: true,
      dereference: true,
      // Packages inside a package are found, and copied, by themselves.
      filter: (path) => path !== join(source, 'node_modules'),
    })

  const { name, version, description, type, main } = manifestOf(root)
  const manifest = { name, productName: displayName, version, description, type, main }
  writeFileSync(join(folder, 'package.json'), JSON.stringify(manifest, null, 2))
}

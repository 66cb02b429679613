import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './paths.mjs'

/**
 * Gives the folder of a package that few machines need, so that `npm ci` doesn't bring it. The first call fetches it;
 * null when that fails. Its install scripts don't run.
 * @param {string} name
 * @param {string} version
 */
export const fetchedPackage = (name, version) => {
  const folder = join(root, '.cache/packages-apart', `${name}-${version}`)
  const own = join(folder, 'node_modules', name)
  if (existsSync(own)) return own
  console.log(`Fetching ${name}…`)
  mkdirSync(folder, { recursive: true })
  // Otherwise npm would look for a project further up.
  writeFileSync(join(folder, 'package.json'), '{}')
  // What is fetched may be for another processor.
  const options = ['--force', '--ignore-scripts', '--omit=optional', '--no-audit', '--no-fund']
  spawnSync('npm', ['install', ...options, '--loglevel=error', `${name}@${version}`], {
    cwd: folder,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  return existsSync(own) ? own : null
}

/** Starts the programs that make up a running Norvanta. */
import { spawn, spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { root } from './paths.mjs'
import { SetUpError } from './set-up.mjs'

/** Where this user's programs keep their data. */
const dataHome = () => {
  if (process.platform === 'win32') return process.env.APPDATA ?? join(homedir(), 'AppData', 'Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
}

/** Tells `npm run look` where the last start keeps its data, which also says what screen it is on. */
const folderNote = join(root, '.cache/user-data-folder')

/** The running application's own folder. */
export const userDataFolder = () => {
  try {
    return readFileSync(folderNote, 'utf8')
  } catch {
    return join(dataHome(), 'Norvanta')
  }
}

/** @param {string[]} args */
const noteUserDataFolder = (args) => {
  const option = '--user-data-dir='
  const named = args.findLast((argument) => argument.startsWith(option))?.slice(option.length)
  mkdirSync(dirname(folderNote), { recursive: true })
  writeFileSync(folderNote, named ? resolve(named) : join(dataHome(), 'Norvanta'))
}

/**
 * Starts the cloud on this computer and gives its address. One that serves the same accounts already is
 * used as it is.
 * @param {{port?: number, dataFolder?: string, args?: string[]}} [options]
 */
export const startLocalCloud = async ({ port = 4380, dataFolder, args = [] } = {}) => {
  const data = dataFolder ?? join(dataHome(), 'Norvanta Cloud')
  /** @param {number} wanted */
  const start = async (wanted) => {
    const program = join(root, 'dist/platform/cloud/index.js')
    const child = spawn(process.execPath, [program, '--port', `${wanted}`, '--data', data, ...args], {
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    /** @type {string[]} */
    const complaints = []
    child.stderr.on('data', (chunk) => complaints.push(`${chunk}`))
    /** @type {{url: string, controlsUrl?: string} | undefined} */
    const addresses = await new Promise((resolve) => {
      createInterface(child.stdout).once('line', (line) => resolve(JSON.parse(line)))
      child.once('close', () => resolve(undefined))
    })
    return addresses && { ...addresses, stop: () => child.kill() }
  }
  // Another program may hold the usual port; any other does as well.
  const cloud = (await start(port)) ?? (await start(0))
  if (!cloud)
    throw new SetUpError(
      `The local cloud didn't start. Run \`node dist/platform/cloud/index.js --port 0 --data "${data}"\` to see why.`,
    )
  return cloud
}

/**
 * Runs the application as its desktop framework does: Electron itself on Windows and macOS, elsewhere the
 * layer that stands in for it.
 * @param {string[]} args
 * @param {NodeJS.ProcessEnv} env
 */
export const startApplication = (args, env) => {
  noteUserDataFolder(args)
  if (process.platform === 'linux')
    return spawn(process.execPath, [join(root, 'dist/platform/electron/cli.js'), root, ...args], {
      stdio: 'inherit',
      env,
    })
  const electron = join(root, 'node_modules/electron')
  // Does nothing once it is there. On a Mac a Node for Intel would otherwise get an Electron for Apple's
  // processor, which can't load our packages.
  spawnSync(process.execPath, [join(electron, 'install.js')], {
    stdio: 'inherit',
    env: { ...env, npm_config_arch: process.arch },
  })
  return spawn(process.execPath, [join(electron, 'cli.js'), root, ...args], { stdio: 'inherit', env })
}

import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { register } from 'node:module'
import { delimiter, dirname, join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { app } from '../app/app.ts'
import { Chromium } from '../chromium/chromium.ts'
import { findChromium, switchesFor, userAgentOf } from '../chromium/switches.ts'
import { Desktop } from '../desktop/desktop.ts'
import type { HookData } from '../hook.ts'
import { shortSocketPath } from '../lib/socket-path.ts'
import { openTrayHand } from '../menus/tray-hand.ts'
import { runtime } from '../runtime.ts'
import { screen } from '../system/screen.ts'
import { shell } from '../system/shell.ts'
import { placeholderHost } from '../wire/placeholder.ts'
import { installProcessView } from './process-view.ts'
import { startScreen, type VirtualScreen } from './virtual-screen.ts'

/** Switches that are about this layer; the browser would not know them. */
const ownSwitches = new Set(['packaged', 'user-data-dir'])
/** Programs of Windows that an application starts by their names. */
const windowsPrograms = fileURLToPath(new URL('../../../platform/bin', import.meta.url))
/** What the framework's own program has beside it, for applications that aren't installed. */
const ownResources = fileURLToPath(new URL('../../../platform/resources', import.meta.url))
/** Only workers in the background see it: pages are told the version that the browser names itself. */
const usualVersion = '156'
/** The longest that the browser may take to write its storage, also on a busy machine, before it is ended by force. */
const closingTime = 20_000

/** Beside the built program, not beside this file. */
const builtHook = './hook.js'

interface Manifest {
  readonly name: string
  readonly productName?: string
  readonly version?: string
  readonly main?: string
}

/** The first argument that is no switch names the folder; everything else belongs to the application. */
const readArguments = (args: readonly string[]) => {
  const at = args.findIndex((argument) => !argument.startsWith('-'))
  const folder = at < 0 ? '.' : (args[at] ?? '.')
  return { folder, rest: args.filter((_, index) => index !== at) }
}

export const run = async (args: readonly string[]): Promise<void> => {
  const { folder, rest } = readArguments(args)
  const root = resolve(folder)
  const manifest = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')) as Manifest
  const isPackaged = rest.includes('--packaged')
  const program = [
    process.execPath,
    ...process.execArgv,
    process.argv[1] ?? '',
    ...(isPackaged ? [folder] : []),
  ]
  app.describe({
    name: manifest.productName ?? manifest.name,
    version: manifest.version ?? '0.0.0',
    folder: root,
    isPackaged,
    program,
    args: rest,
  })
  process.env.PATH = [windowsPrograms, process.env.PATH].join(delimiter)
  process.argv = [process.execPath, ...(isPackaged ? [] : [folder]), ...rest]
  // Whoever read our output may have gone; that is no reason to fail, nor to report failures without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined)
  // A program that runs us with a channel, as tests do, may be killed; nobody else would end us then.
  process.once('disconnect', () => app.exit(1))
  // The screen is found out about while the application's own code loads.
  const virtualScreen = process.env.DISPLAY ? undefined : startScreen()
  virtualScreen?.catch(() => undefined)
  runtime.folder = pathToFileURL(`${root}/`).href
  const { platform, versions } = runtime
  const kind = isPackaged ? {} : ({ defaultApp: true } as const)
  const resourcesPath = isPackaged ? dirname(root) : ownResources
  installProcessView({ platform, versions, type: 'browser', resourcesPath, ...kind })
  register<HookData>(builtHook, import.meta.url, { data: { application: runtime.folder } })
  await import(pathToFileURL(resolve(root, manifest.main ?? 'index.js')).href)
  if (!app.isQuitting) await startWindows(await virtualScreen)
}

const startWindows = async (virtualScreen: VirtualScreen | undefined): Promise<void> => {
  if (virtualScreen) {
    process.env.DISPLAY = virtualScreen.display
    process.env.DBUS_SESSION_BUS_ADDRESS = virtualScreen.bus
    console.log(`No screen here: the windows open on a screen of their own, ${virtualScreen.display}`)
  }
  const { DISPLAY: display = '', DBUS_SESSION_BUS_ADDRESS: dbusAddress } = process.env
  const userData = app.getPath('userData')
  const port = await runtime.server.listen()
  const hosts = runtime.addresses.schemes.flatMap((scheme) => [
    `${scheme}.localhost`,
    `*.${scheme}.localhost`,
  ])
  const hostRules = [placeholderHost, ...hosts].map((host) => `MAP ${host} 127.0.0.1:${port}`)
  const switches = app.commandLine.switches.filter(
    (text) => !ownSwitches.has(text.slice(2).replace(/=.*$/s, '')),
  )
  const chromium = new Chromium({
    program: findChromium(),
    folder: join(userData, 'Chromium'),
    switches: [
      ...switchesFor(userAgentOf(app.name, app.getVersion(), usualVersion).userAgent, hostRules),
      ...switches,
    ],
    env: process.env,
  })
  const connected = Desktop.connect(display)
  // Without a screen the browser fails as well, and doesn't know why.
  const started = chromium.start().catch((error: unknown) => connected.then(() => Promise.reject(error)))
  const [version, desktop] = await Promise.all([started, connected])
  desktop.catchWindowsOf(chromium.processId)
  runtime.versions.chrome = version
  runtime.openExternal = (url) => void shell.openExternal(url)
  runtime.start({ chromium, desktop, userAgent: userAgentOf(app.name, app.getVersion(), version) })
  screen.start()

  const tray = shortSocketPath(userData, 'tray')
  openTrayHand(tray)
  const isVirtual = virtualScreen !== undefined
  const note = join(userData, 'host.json')
  process.once('exit', () => {
    rmSync(note, { force: true })
    rmSync(tray, { force: true })
    chromium.kill()
  })
  followEnd(chromium, desktop, isVirtual)
  try {
    // Whoever finds it reads all of it, and may end us at once.
    const facts = { pid: process.pid, display, virtual: isVirtual, dbusAddress, tray }
    writeFileSync(`${note}.new`, JSON.stringify(facts))
    renameSync(`${note}.new`, note)
  } catch (error) {
    // Only developers look for it; on a full disk the application goes on.
    console.error('Nobody can be told about this screen:', error)
  }
  app.start()
}

/** Whatever ends first takes the rest with it. */
const followEnd = (chromium: Chromium, desktop: Desktop, isVirtual: boolean): void => {
  let isLeaving = false
  app.release = async () => {
    isLeaving = true
    const force = setTimeout(() => chromium.kill(), closingTime)
    await chromium.end()
    clearTimeout(force)
    if (!isVirtual) return
    // The next start has to find out again that there is no screen.
    delete process.env.DISPLAY
    delete process.env.DBUS_SESSION_BUS_ADDRESS
  }
  const fail = (what: string) => {
    if (isLeaving) return
    console.error(`${what} has ended, and the application with it`)
    app.exit(1)
  }
  chromium.ended.then(() => fail('The browser'))
  desktop.on('end', () => fail('The screen'))
  let asked = false
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.on(signal, () => {
      if (asked) app.exit(1)
      asked = true
      app.quit()
    })
}

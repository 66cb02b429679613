import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { followScreenReader } from '../desktop/screen-reader.ts'
import { eventWith } from '../lib/event.ts'
import { runtime } from '../runtime.ts'
import { BrowserWindow } from '../windows/browser-window.ts'
import type { BrowserWindowOptions } from '../windows/options.ts'
import { CommandLine } from './command-line.ts'
import { type LoginItem, LoginItems } from './login-items.ts'
import { Metrics } from './metrics.ts'
import { Paths } from './paths.ts'
import { SingleInstance } from './single-instance.ts'

/** What the program that runs the application tells about it. */
export interface AppFacts {
  readonly name: string
  readonly version: string
  readonly folder: string
  readonly isPackaged: boolean
  /** The program and its first arguments that start the application again, before its own. */
  readonly program: readonly string[]
  readonly args: readonly string[]
}

interface RelaunchOptions {
  readonly args?: readonly string[]
  readonly execPath?: string
}

export class App extends EventEmitter {
  readonly #paths = new Paths(() => runtime.name)
  readonly #metrics = new Metrics()
  readonly #linkSchemes = new Set<string>()
  #facts: AppFacts = { name: '', version: '', folder: '', isPackaged: false, program: [], args: [] }
  #commandLine = new CommandLine([])
  #instance: SingleInstance | undefined
  #loginItems: LoginItems | undefined
  #relaunch: (() => void) | undefined
  #isQuitting = false
  #isLeaving = false
  #isScreenReaderOn = false
  #setReady: () => void = () => undefined
  readonly #ready = new Promise<void>((resolve) => {
    this.#setReady = resolve
  })
  /** Ends what was started for the application. */
  release: () => Promise<void> = async () => undefined

  constructor() {
    super()
    const { events } = runtime
    events.on('window-closed', (remaining) => {
      if (remaining > 0 || this.#isLeaving) return
      if (this.#isQuitting) this.#finish()
      else if (!this.emit('window-all-closed')) this.quit()
    })
    events.on('close-prevented', () => {
      this.#isQuitting = false
    })
    events.on('link', (url) => this.#openLink(url))
    events.on('window-created', (window) => this.emit('browser-window-created', eventWith({}), window))
    events.on('window-focus', (window) => this.emit('browser-window-focus', eventWith({}), window))
    events.on('window-blur', (window) => this.emit('browser-window-blur', eventWith({}), window))
    events.on('contents', (contents) => this.emit('web-contents-created', eventWith({}), contents))
    events.on('window', (_opener, { url }, options) => {
      const window = new BrowserWindow(options as BrowserWindowOptions)
      window.loadURL(url)
    })
  }

  /** Called before the application's own code runs. */
  describe(facts: AppFacts): void {
    this.#facts = facts
    this.#commandLine = new CommandLine(facts.args)
    runtime.name = facts.name
    const folder = this.#commandLine.getSwitchValue('user-data-dir')
    if (folder) this.#paths.set('userData', folder)
  }

  /** Called when windows can be opened. */
  start(): void {
    this.#setReady()
    this.emit('ready', eventWith({}), {})
    followScreenReader((isOn) => {
      if (isOn === this.#isScreenReaderOn) return
      this.#isScreenReaderOn = isOn
      this.emit('accessibility-support-changed', eventWith({}), isOn)
    }).catch(() => undefined)
  }

  get commandLine(): CommandLine {
    return this.#commandLine
  }

  get accessibilitySupportEnabled(): boolean {
    return this.#isScreenReaderOn
  }

  get name(): string {
    return runtime.name
  }

  set name(name: string) {
    runtime.name = name
  }

  get isPackaged(): boolean {
    return this.#facts.isPackaged
  }

  get isQuitting(): boolean {
    return this.#isQuitting || this.#isLeaving
  }

  getName(): string {
    return runtime.name
  }

  setName(name: string): void {
    runtime.name = name
  }

  getVersion(): string {
    return this.#facts.version
  }

  getAppPath(): string {
    return this.#facts.folder
  }

  getPath(name: string): string {
    return this.#paths.get(name)
  }

  setPath(name: string, path: string): void {
    this.#paths.set(name, path)
  }

  getLocale(): string {
    return this.#commandLine.getSwitchValue('lang') || this.getSystemLocale()
  }

  getSystemLocale(): string {
    return new Intl.DateTimeFormat().resolvedOptions().locale
  }

  getPreferredSystemLanguages(): string[] {
    return [this.getSystemLocale()]
  }

  whenReady(): Promise<void> {
    return this.#ready
  }

  isReady(): boolean {
    return runtime.isReady
  }

  focus(): void {
    BrowserWindow.getAllWindows()
      .find((window) => window.isVisible())
      ?.focus()
  }

  quit(): void {
    if (this.isQuitting) return
    const event = eventWith({})
    this.emit('before-quit', event)
    if (event.defaultPrevented) return
    this.#isQuitting = true
    const windows = BrowserWindow.getAllWindows()
    if (windows.length === 0) this.#finish()
    for (const window of windows) if (this.#isQuitting) window.close()
  }

  exit(code = 0): void {
    if (this.#isLeaving) return
    this.#isLeaving = true
    for (const window of BrowserWindow.getAllWindows()) window.destroy()
    this.#end(code)
  }

  /** Starts the application again once this process has given up all that the next one needs. */
  relaunch({ args = process.argv.slice(1), execPath }: RelaunchOptions = {}): void {
    const [program = process.execPath, ...first] = this.#facts.program
    const all = execPath && execPath !== program ? args : [...first, ...args]
    this.#relaunch = () => {
      spawn(execPath ?? program, all, { detached: true, stdio: ['ignore', 'inherit', 'inherit'] }).unref()
    }
  }

  requestSingleInstanceLock(additionalData: object = {}): boolean {
    this.#instance ??= new SingleInstance(this.getPath('userData'))
    const start = { argv: process.argv, workingDirectory: process.cwd(), additionalData }
    return this.#instance.request(start, (second) => {
      const { argv, workingDirectory, additionalData: data } = second
      this.#ready.then(() => this.emit('second-instance', eventWith({}), argv, workingDirectory, data))
    })
  }

  hasSingleInstanceLock(): boolean {
    return this.#instance?.isHeld ?? false
  }

  releaseSingleInstanceLock(): void {
    this.#instance?.release()
  }

  setAsDefaultProtocolClient(scheme: string, _path?: string, _args?: readonly string[]): boolean {
    this.#linkSchemes.add(scheme.toLowerCase())
    return true
  }

  removeAsDefaultProtocolClient(scheme: string, _path?: string, _args?: readonly string[]): boolean {
    return this.#linkSchemes.delete(scheme.toLowerCase())
  }

  isDefaultProtocolClient(scheme: string, _path?: string, _args?: readonly string[]): boolean {
    return this.#linkSchemes.has(scheme.toLowerCase())
  }

  /** Only Windows and macOS tell. */
  getApplicationInfoForProtocol(_url: string): Promise<never> {
    return Promise.reject(new Error('This system doesn’t tell which program that is'))
  }

  getLoginItemSettings(_options?: object): LoginItem {
    this.#loginItems ??= new LoginItems(this.getPath('userData'))
    return this.#loginItems.read()
  }

  setLoginItemSettings(settings: Partial<LoginItem>): void {
    this.#loginItems ??= new LoginItems(this.getPath('userData'))
    this.#loginItems.write(settings)
  }

  getAppMetrics(): ReturnType<Metrics['read']> {
    return this.#metrics.read(runtime.serviceNames)
  }

  async getGPUInfo(_infoType: 'basic' | 'complete'): Promise<unknown> {
    const { gpu } = await runtime.chromium.connection.send('SystemInfo.getInfo')
    const { devices } = gpu as {
      devices: readonly { readonly vendorId: number; readonly deviceId: number }[]
    }
    return { gpuDevice: devices.map((device, index) => ({ ...device, active: index === 0 })) }
  }

  setAppUserModelId(_id: string): void {}

  /** A link comes as the system would bring it: in the arguments of a second start. */
  #openLink(url: string): void {
    if (!this.#linkSchemes.has(url.slice(0, url.indexOf(':')).toLowerCase())) {
      runtime.openExternal(url)
      return
    }
    const argv = [...process.argv.slice(0, this.isPackaged ? 1 : 2), url]
    this.emit('second-instance', eventWith({}), argv, process.cwd(), {})
  }

  #finish(): void {
    const event = eventWith({})
    this.emit('will-quit', event)
    if (event.defaultPrevented) {
      this.#isQuitting = false
      return
    }
    this.#isLeaving = true
    this.#end(typeof process.exitCode === 'number' ? process.exitCode : 0)
  }

  #end(code: number): void {
    this.emit('quit', eventWith({}), code)
    const handedOver = this.#instance?.handedOver ?? Promise.resolve()
    handedOver
      .then(() => this.release())
      .then(() => {
        this.#instance?.release()
        this.#relaunch?.()
      })
      .finally(() => process.exit(code))
  }
}

export const app = new App()

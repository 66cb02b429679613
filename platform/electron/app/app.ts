import { EventEmitter } from 'node:events'
import { mkdirSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { Chromium } from '../chromium/chromium.ts'
import { runtime } from '../runtime.ts'

export class App extends EventEmitter {
  name = 'Electron'
  readonly #paths = new Map<string, string>()
  #setReady: () => void = () => undefined
  readonly #ready = new Promise<void>((resolve) => {
    this.#setReady = resolve
  })

  whenReady(): Promise<void> {
    return this.#ready
  }

  isReady(): boolean {
    return runtime.isReady
  }

  getPath(name: string): string {
    const known = this.#paths.get(name)
    if (known) return known
    if (name === 'home') return homedir()
    if (name === 'temp') return tmpdir()
    if (name === 'appData') return process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
    if (name === 'userData') return join(this.getPath('appData'), this.name)
    throw new Error(`Failed to get '${name}' path`)
  }

  setPath(name: string, path: string): void {
    this.#paths.set(name, path)
  }

  /** Called once the application's own main module has run. */
  async start(): Promise<void> {
    const profile = join(this.getPath('userData'), 'Chromium')
    mkdirSync(profile, { recursive: true })
    const port = await runtime.server.listen()
    const rules = runtime.addresses.schemes.flatMap((scheme) => [
      `MAP ${scheme}.localhost 127.0.0.1:${port}`,
      `MAP *.${scheme}.localhost 127.0.0.1:${port}`,
    ])
    const chromium = new Chromium({
      program: '/usr/lib/chromium/chromium',
      profile,
      env: process.env,
      switches: [
        '--no-sandbox',
        '--test-type',
        '--no-first-run',
        '--disable-extensions',
        '--disable-component-update',
        '--disable-background-networking',
        '--disable-sync',
        '--password-store=basic',
        '--disable-blink-features=AutomationControlled',
        `--host-resolver-rules=${rules.join(',')}`,
      ],
    })
    await chromium.start()
    chromium.ended.then(() => process.exit(1))
    runtime.chromium = chromium
    this.#setReady()
    this.emit('ready')
  }

  quit(): void {
    runtime.chromium.end()
    process.exit(0)
  }
}

export const app = new App()

import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { Connection, type Fields } from './connection.ts'

export interface ChromiumOptions {
  readonly program: string
  readonly profile: string
  readonly switches: readonly string[]
  readonly env: NodeJS.ProcessEnv
}

export interface PageTarget {
  readonly sessionId: string
  readonly targetId: string
  readonly url: string
  readonly openerId: string | undefined
}

/** One browser process; each window of the application is an app window of it. */
export class Chromium {
  readonly #options: ChromiumOptions
  readonly #process: ChildProcess
  readonly #awaited = new Map<string, (target: PageTarget) => void>()
  readonly connection: Connection
  readonly ended: Promise<void>
  onPopup: (target: PageTarget) => void = () => undefined
  #nextWindow = 1

  constructor(options: ChromiumOptions) {
    this.#options = options
    const preferences = join(options.profile, 'Default/Preferences')
    if (!existsSync(preferences)) {
      mkdirSync(join(options.profile, 'Default'), { recursive: true })
      // The window manager draws the frames, so that a frameless window is nothing but its page.
      writeFileSync(preferences, JSON.stringify({ browser: { custom_chrome_frame: false } }))
    }
    this.#process = spawn(
      options.program,
      [
        '--remote-debugging-pipe',
        '--no-startup-window',
        `--user-data-dir=${options.profile}`,
        ...options.switches,
      ],
      { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'], env: options.env },
    )
    const [, , , input, output] = this.#process.stdio
    let end: () => void
    this.ended = new Promise((resolve) => {
      end = resolve
    })
    this.connection = new Connection(input as Writable, output as Readable, () => end())
    this.connection.listen('', ({ method, params }) => this.#handle(method, params))
  }

  async start(): Promise<void> {
    await this.connection.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    })
  }

  /** Opens an app window on an empty page and returns its page, paused until it is let run. */
  openWindow(): Promise<PageTarget & { readonly windowClass: string }> {
    const token = `norvanta-${process.pid}-${this.#nextWindow++}`
    const address = `data:text/html,${token}`
    return new Promise((resolve, reject) => {
      this.#awaited.set(address, (target) =>
        resolve({ ...target, windowClass: `text_html,${token.replaceAll('-', '_')}` }),
      )
      this.#ring([`--app=${address}`]).catch(reject)
    })
  }

  /** The browser listens for further starts of itself; asking there spares a process for each window. */
  #ring(args: readonly string[]): Promise<void> {
    return new Promise((resolve, reject) => {
      const socket = connect(join(this.#options.profile, 'SingletonSocket'))
      let answer = ''
      socket.on('connect', () => socket.end(['START', '/', 'chromium', ...args].join('\0')))
      socket.on('data', (piece) => {
        answer += piece.toString()
      })
      socket.on('error', reject)
      socket.on('close', () => {
        if (answer.startsWith('ACK')) resolve()
        else reject(new Error(`The browser opened no window: ${answer || 'no answer'}`))
      })
    })
  }

  #handle(method: string, params: Fields): void {
    if (method !== 'Target.attachedToTarget') return
    const info = params.targetInfo as { type: string; targetId: string; url: string; openerId?: string }
    const sessionId = params.sessionId as string
    const target = { sessionId, targetId: info.targetId, url: info.url, openerId: info.openerId }
    const waiter = this.#awaited.get(info.url)
    if (info.type === 'page' && waiter) {
      this.#awaited.delete(info.url)
      waiter(target)
    } else if (info.type === 'page' && info.openerId) this.onPopup(target)
    else this.connection.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(() => undefined)
  }

  end(): void {
    this.connection.send('Browser.close').catch(() => undefined)
  }
}

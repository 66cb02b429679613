import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { eventually, type Norvanta } from './norvanta.ts'

const program = '/usr/bin/orca'
const sentence = /SPEECH OUTPUT: (['"])(.*)\1 ?\{/

/** What people hear who can't see the screen. It notes its sentences, so no loudspeaker is needed. */
export class ScreenReader {
  readonly #log: string
  readonly #process: ChildProcess

  private constructor(log: string, process: ChildProcess) {
    this.#log = log
    this.#process = process
  }

  /** Null on machines that have none: its many packages are no part of the usual set-up. */
  static async start(norvanta: Norvanta): Promise<ScreenReader | null> {
    if (!existsSync(program)) return null
    const folder = join(norvanta.folder, 'screen-reader')
    mkdirSync(folder, { mode: 0o700 })
    const log = join(folder, 'log')
    const env = { ...process.env, ...norvanta.screen, HOME: folder, XDG_RUNTIME_DIR: folder }
    const options = ['--debug-file', log, '--user-prefs', folder]
    const reader = new ScreenReader(log, spawn(program, options, { env, stdio: 'ignore' }))
    await reader.hear('Finished loading')
    return reader
  }

  /** Settles when it has said this, at any time since it began. */
  async hear(text: string): Promise<void> {
    await eventually(`"${text}" read aloud`, () => this.#said.includes(text)).catch((error: Error) => {
      throw new Error(`${error.message}. It said:\n${this.#said}`)
    })
  }

  get #said(): string {
    const lines = existsSync(this.#log) ? readFileSync(this.#log, 'utf8').split('\n') : []
    return lines.flatMap((line) => sentence.exec(line)?.[2] ?? []).join('\n')
  }

  stop(): void {
    this.#process.kill('SIGKILL')
  }
}

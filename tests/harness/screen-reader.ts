import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { eventually, type Norvanta } from './norvanta.ts'

const program = '/usr/bin/orca'
/** Shows what the system tells people in any program. */
const notifications = '/usr/lib/notification-daemon/notification-daemon'
/**
 * Starts it with each line in the log as soon as it is written: otherwise the last sentences would wait for others. A
 * window that loses the keyboard more than a second after the last key counts for it as one that still has it, and is
 * not read again when people come back. On a busy machine that second is over before a key has done its work. It also
 * takes letters for commands of its own until it has noticed that somebody is in a field, which may then be late.
 */
const startPatiently = `
import builtins, runpy, sys
usual = open
builtins.open = lambda file, mode='r', buffering=-1, *rest, **named: usual(
    file, mode, 1 if mode == 'w' else buffering, *rest, **named)
from orca import orca, script_utilities
from orca.scripts.web import script as web
script_utilities.Utilities.eventIsUserTriggered = lambda self, event: not self.isKeyGrabEvent(event)
web.Script.useStructuralNavigationModel = lambda self: False
sys.argv = sys.argv[1:]
runpy.run_path(sys.argv[0], run_name='__main__')
`
const sentence = /SPEECH OUTPUT: (['"])(.*)\1 ?\[?\{/

/** What people hear who can't see the screen. It notes its sentences, so no loudspeaker is needed. */
export class ScreenReader {
  readonly #log: string
  readonly #processes: readonly ChildProcess[]

  private constructor(log: string, processes: readonly ChildProcess[]) {
    this.#log = log
    this.#processes = processes
  }

  /** Null on machines that have none: its many packages are no part of the usual set-up. */
  static async start(norvanta: Norvanta): Promise<ScreenReader | null> {
    if (!existsSync(program)) return null
    const folder = join(norvanta.folder, 'screen-reader')
    mkdirSync(folder, { mode: 0o700 })
    const log = join(folder, 'log')
    // It looks for others of its kind with this program, and would leave the screen to one that reads another.
    writeFileSync(join(folder, 'pgrep'), '#!/bin/sh\n', { mode: 0o700 })
    const PATH = `${folder}:${process.env.PATH}`
    const env = { ...process.env, ...norvanta.screen, PATH, HOME: folder, XDG_RUNTIME_DIR: folder }
    const options = ['--debug-file', log, '--user-prefs', folder]
    const start = (path: string, ...args: string[]) => spawn(path, args, { env, stdio: 'ignore' })
    // Programs ask the desktop whether somebody has it read to them.
    const status = ['string:org.a11y.Status', 'string:ScreenReaderEnabled', 'variant:boolean:true']
    const set = ['/org/a11y/bus', 'org.freedesktop.DBus.Properties.Set', ...status]
    await norvanta.onScreen('dbus-send', '--session', '--print-reply', '--dest=org.a11y.Bus', ...set)
    const board = existsSync(notifications) ? [start(notifications)] : []
    const reader = new ScreenReader(log, [
      ...board,
      start('/usr/bin/python3', '-c', startPatiently, program, ...options),
    ])
    await reader.hear('Screen reader on.')
    return reader
  }

  /** Whether it reads what the system tells people in any program. */
  static get readsNotifications(): boolean {
    return existsSync(program) && existsSync(notifications)
  }

  /** Settles when it has said this, at any time since it began, or since the person began to do something. */
  async hear(text: string, act?: () => Promise<unknown>): Promise<void> {
    // What it says late belongs to something that was done before.
    if (act) await this.finish()
    const before = act ? this.#said.length : 0
    await act?.()
    const isSaid = () => this.#said.slice(before).includes(text)
    await eventually(`"${text}" read aloud`, isSaid).catch((error: Error) => {
      throw new Error(`${error.message}. It said:\n${this.#said}`)
    })
  }

  /** Settles when it has nothing more to say: on a busy machine it falls behind, and leaves out what is gone by then. */
  async finish(): Promise<void> {
    let length = -1
    await eventually('A screen reader at rest', async () => {
      const before = length
      length = existsSync(this.#log) ? statSync(this.#log).size : 0
      if (length === before) return true
      await new Promise((resolve) => setTimeout(resolve, 500))
      return undefined
    })
  }

  get #said(): string {
    const lines = existsSync(this.#log) ? readFileSync(this.#log, 'utf8').split('\n') : []
    return lines.flatMap((line) => sentence.exec(line)?.[2] ?? []).join('\n')
  }

  stop(): void {
    for (const process of this.#processes) process.kill('SIGKILL')
  }
}

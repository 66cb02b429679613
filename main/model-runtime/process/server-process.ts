import { type ChildProcess, spawn } from 'node:child_process'
import { constants, setPriority } from 'node:os'
import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'
import { LogLineSplitter } from './log-line-splitter.ts'

const logger = createLogger('[ServerProcess]')

/** How the process ended; `error` when it never began. */
export interface ServerEnd {
  readonly code: number | null
  readonly signal: string | null
  readonly error?: Error
}

export type SpawnServer = (
  program: string,
  args: readonly string[],
  env: Readonly<Partial<Record<string, string>>>,
) => ChildProcess

export const spawnServer: SpawnServer = (program, args, env) =>
  spawn(program, args, { env, windowsHide: true, stdio: ['ignore', 'pipe', 'pipe'] })

const KEPT_LINES = 40
/** How long the server may take to end by itself. */
const KILL_AFTER_MS = 4000

export type ServerPriority = 'interactive' | 'background'

/** While nobody waits for the model, the person's own programs come first. */
export const setProcessPriority = ({ pid }: Pick<ChildProcess, 'pid'>, priority: ServerPriority): void => {
  if (pid === undefined) return
  const { PRIORITY_NORMAL, PRIORITY_BELOW_NORMAL } = constants.priority
  try {
    setPriority(pid, priority === 'interactive' ? PRIORITY_NORMAL : PRIORITY_BELOW_NORMAL)
  } catch (error) {
    logger.warn(`could not set a server's priority to ${priority}`, error)
  }
}

interface ServerProcessOptions {
  readonly clock: Clock
  /** Hears what the server writes about its work, as it comes. */
  readonly onLog?: (chunk: string) => void
  /** Tells the lines that explain no failure. */
  readonly isNoise?: (line: string) => boolean
}

/** One process of a server, from its start to its end. */
export class ServerProcess {
  readonly #child: ChildProcess
  readonly #options: ServerProcessOptions
  readonly #lines: string[] = []
  readonly ended: Promise<ServerEnd>
  #isEnded = false
  /** Somebody here ended it, so its end is no crash. */
  isKilled = false

  constructor(child: ChildProcess, options: ServerProcessOptions) {
    this.#child = child
    this.#options = options
    const splitter = new LogLineSplitter()
    child.stderr?.setEncoding('utf8').on('data', (chunk: string) => {
      options.onLog?.(chunk)
      this.#keep(splitter.push(chunk))
    })
    this.ended = new Promise((resolve) => {
      const end = (how: ServerEnd) => {
        this.#isEnded = true
        this.#keep(splitter.flush())
        resolve(how)
      }
      child.on('error', (error) => {
        // Without a number it never ran; any other failure is one of a signal that came too late.
        if (child.pid === undefined) end({ code: null, signal: null, error })
      })
      // Its last words may come after its end.
      child.on('close', (code, signal) => end({ code, signal }))
    })
  }

  get pid(): number | undefined {
    return this.#child.pid
  }

  /** From then on it holds no memory any more. */
  get isEnded(): boolean {
    return this.#isEnded
  }

  get isAlive(): boolean {
    return (
      !this.#isEnded && !this.isKilled && this.#child.exitCode === null && this.#child.signalCode === null
    )
  }

  /** Its newest lines, without noise. */
  get lines(): readonly string[] {
    return this.#lines
  }

  setPriority(priority: ServerPriority): void {
    if (this.isAlive) setProcessPriority(this.#child, priority)
  }

  /** Ends the process, by force if it doesn't listen. */
  async kill(forceAfterMs = KILL_AFTER_MS): Promise<void> {
    this.isKilled = true
    if (this.#isEnded) return
    this.#child.kill()
    const cancel = this.#options.clock.after(forceAfterMs, () => this.#child.kill('SIGKILL'))
    await this.ended
    cancel()
  }

  #keep(lines: readonly string[]): void {
    const { isNoise = () => false } = this.#options
    this.#lines.push(...lines.filter((line) => !isNoise(line)).map((line) => line.trim()))
    this.#lines.splice(0, this.#lines.length - KEPT_LINES)
  }
}

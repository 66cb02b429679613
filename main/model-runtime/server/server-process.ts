import { type ChildProcess, spawn } from 'node:child_process'
import { constants, setPriority } from 'node:os'
import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'
import { isLlamaRuntimeNoise, LlamaLogLineSplitter } from '../diagnostics/index.ts'

const logger = createLogger('[LlamaServerManager]')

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
    logger.warn(`could not set llama-server priority to ${priority}`, error)
  }
}

/** One process of the server, from its start to its end. */
export class ServerProcess {
  readonly #child: ChildProcess
  readonly #clock: Clock
  readonly #lines: string[] = []
  readonly ended: Promise<ServerEnd>
  #isEnded = false
  /** Somebody here ended it, so its end is no crash. */
  isKilled = false

  constructor(child: ChildProcess, clock: Clock, onLog: (chunk: string) => void = () => undefined) {
    this.#child = child
    this.#clock = clock
    const splitter = new LlamaLogLineSplitter()
    child.stderr?.setEncoding('utf8').on('data', (chunk: string) => {
      onLog(chunk)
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

  get isAlive(): boolean {
    return (
      !this.#isEnded && !this.isKilled && this.#child.exitCode === null && this.#child.signalCode === null
    )
  }

  /** Its newest lines, without those that it writes for every request. */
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
    const cancel = this.#clock.after(forceAfterMs, () => this.#child.kill('SIGKILL'))
    await this.ended
    cancel()
  }

  #keep(lines: readonly string[]): void {
    this.#lines.push(...lines.filter((line) => !isLlamaRuntimeNoise(line)).map((line) => line.trim()))
    this.#lines.splice(0, this.#lines.length - KEPT_LINES)
  }
}

import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { constants } from 'node:os'
import type { Readable } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { runtime } from '../runtime.ts'
import { cloneFailure } from '../wire/clone.ts'

interface ForkOptions {
  readonly env?: NodeJS.ProcessEnv
  readonly execArgv?: readonly string[]
  readonly cwd?: string
  readonly stdio?: readonly ('pipe' | 'ignore' | 'inherit')[] | string
  readonly serviceName?: string
}

const running = new Set<ChildProcess>()
process.once('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

/**
 * Ends a process that is too busy to notice that the application was killed. The shell reads from a pipe that
 * only we hold open; the process gets a moment to end by itself.
 */
const endWithUs = (child: ChildProcess): void => {
  const script = 'read end; sleep 3; kill -9 "$0"'
  const guard = spawn('/bin/sh', ['-c', script, `${child.pid}`], {
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true,
  })
  guard.on('error', () => undefined)
  running.add(guard)
  guard.once('exit', () => running.delete(guard))
  child.once('exit', () => guard.kill('SIGKILL'))
  guard.unref()
  ;(guard.stdin as unknown as { unref(): void }).unref()
}

/** A Node process of the application, apart from its windows. */
export class UtilityProcess extends EventEmitter {
  readonly #child: ChildProcess
  #hasEnded = false

  constructor(file: string, args: readonly string[] = [], options: ForkOptions = {}) {
    super()
    const { stdio = 'inherit', execArgv = [], env = process.env } = options
    const [, output = 'inherit', errors = 'inherit'] =
      typeof stdio === 'string' ? [stdio, stdio, stdio] : stdio
    const { platform, versions, folder } = runtime
    const values = JSON.stringify({ platform, versions, application: folder })
    const program = fileURLToPath(new URL('./utility.js', import.meta.url))
    this.#child = spawn(process.execPath, [...execArgv, program, values, file, ...args], {
      env,
      ...(options.cwd ? { cwd: options.cwd } : {}),
      stdio: ['ignore', output as 'pipe', errors as 'pipe', 'ipc'],
      serialization: 'advanced',
      // Ctrl-C is for the application, which ends its processes itself.
      detached: true,
    })
    running.add(this.#child)
    if (this.#child.pid && options.serviceName) runtime.serviceNames.set(this.#child.pid, options.serviceName)
    this.#child.on('spawn', () => {
      endWithUs(this.#child)
      this.emit('spawn')
    })
    this.#child.on('message', (message) => this.emit('message', message))
    this.#child.on('error', (error) => {
      console.error(`[utilityProcess] ${options.serviceName ?? file}:`, error.message)
      if (this.#child.pid === undefined) this.#end(1)
    })
    this.#child.on('exit', (code, signal) => this.#end(code ?? 128 + constants.signals[signal ?? 'SIGKILL']))
  }

  get pid(): number | undefined {
    return this.#hasEnded ? undefined : this.#child.pid
  }

  get stdout(): Readable | null {
    return this.#child.stdout
  }

  get stderr(): Readable | null {
    return this.#child.stderr
  }

  postMessage(message: unknown): void {
    let copy: unknown
    try {
      copy = structuredClone(message)
    } catch {
      throw new Error(cloneFailure)
    }
    if (!this.#hasEnded && this.#child.connected) this.#child.send(copy as object, () => undefined)
  }

  kill(): boolean {
    return !this.#hasEnded && this.#child.kill()
  }

  /** A process that a signal ended never looks as if it had ended well. */
  #end(code: number): void {
    if (this.#hasEnded) return
    this.#hasEnded = true
    running.delete(this.#child)
    if (this.#child.pid) runtime.serviceNames.delete(this.#child.pid)
    this.emit('exit', code)
  }
}

export const utilityProcess = {
  fork: (file: string, args?: readonly string[], options?: ForkOptions) =>
    new UtilityProcess(file, args, options),
}

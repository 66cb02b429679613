import { spawn } from 'node:child_process'
import { StringDecoder } from 'node:string_decoder'
import { endProgramTree } from '#main/node'

export const DEFAULT_COMMAND_TIMEOUT_MS = 60_000
export const MAX_COMMAND_TIMEOUT_MS = 300_000
/** Of each stream, in characters. */
const DEFAULT_MAX_OUTPUT_CHARS = 20_000
/** After its end a program may leave others behind that keep its output open. */
const EXIT_GRACE_MS = 2000
/** What was ended by force has nothing more to say. */
const KILL_GRACE_MS = 300

export interface ProcessOptions {
  readonly cwd?: string
  readonly timeoutMs?: number
  /** The whole environment; this process' own when it is left out. */
  readonly env?: NodeJS.ProcessEnv
  readonly maxOutputChars?: number
  /** Ends the program and all that it has started. */
  readonly signal?: AbortSignal
  readonly platform?: NodeJS.Platform
  /** Told once it runs, with its process id. */
  readonly onStart?: (pid: number) => void
  /** The arguments are one line already, quoted as Windows wants it. */
  readonly isVerbatim?: boolean
}

export interface ProcessResult {
  readonly stdout: string
  readonly stderr: string
  /** Null when it was ended by force or never began. */
  readonly exitCode: number | null
  readonly timedOut: boolean
  /** Some of the output was left out. */
  readonly truncated: boolean
}

/** The beginning and the end of an output that may be endless: a long one often says last how it went. */
class Output {
  readonly #cap: number
  readonly #headLength: number
  readonly #decoder = new StringDecoder()
  #head = ''
  #tail = ''
  #length = 0

  constructor(cap: number) {
    this.#cap = cap
    this.#headLength = Math.floor(0.75 * cap)
  }

  add(text: string): void {
    const room = this.#headLength - this.#head.length
    this.#length += text.length
    this.#head += text.slice(0, room)
    this.#tail = (this.#tail + text.slice(room)).slice(this.#headLength - this.#cap)
  }

  readonly receive = (chunk: Buffer): void => this.add(this.#decoder.write(chunk))

  get isTruncated(): boolean {
    return this.#length > this.#cap
  }

  toString(): string {
    const marker = this.isTruncated ? `\n\n[...output truncated, ${this.#length} chars total...]\n\n` : ''
    return `${this.#head}${marker}${this.#tail}`
  }
}

/** Runs a program without a shell. When it can't be started, its output says why. */
export const runProcess = (
  program: string,
  args: readonly string[],
  {
    cwd,
    env,
    signal,
    timeoutMs = DEFAULT_COMMAND_TIMEOUT_MS,
    maxOutputChars = DEFAULT_MAX_OUTPUT_CHARS,
    platform = process.platform,
    isVerbatim = false,
    onStart,
  }: ProcessOptions = {},
): Promise<ProcessResult> =>
  new Promise((resolve) => {
    const [stdout, stderr] = [new Output(maxOutputChars), new Output(maxOutputChars)]
    let timedOut = false
    let grace: NodeJS.Timeout | undefined
    const child = spawn(program, args, {
      cwd,
      env,
      stdio: ['ignore', 'pipe', 'pipe'],
      windowsHide: true,
      windowsVerbatimArguments: isVerbatim,
      detached: platform !== 'win32',
    })

    if (child.pid !== undefined) onStart?.(child.pid)
    const endTree = () => {
      if (child.pid !== undefined) endProgramTree(child.pid, platform)
    }
    // This process ends when the application is lost, and nobody could stop the program then.
    process.once('exit', endTree)

    const settle = (exitCode: number | null) => {
      process.off('exit', endTree)
      clearTimeout(timer)
      clearTimeout(grace)
      signal?.removeEventListener('abort', end)
      child.stdout.destroy()
      child.stderr.destroy()
      const truncated = stdout.isTruncated || stderr.isTruncated
      resolve({ stdout: `${stdout}`, stderr: `${stderr}`, exitCode, timedOut, truncated })
    }
    const end = () => {
      endTree()
      clearTimeout(grace)
      grace = setTimeout(() => settle(null), KILL_GRACE_MS)
    }
    const timer = setTimeout(
      () => {
        timedOut = true
        end()
      },
      Math.min(timeoutMs, MAX_COMMAND_TIMEOUT_MS),
    )

    child.stdout.on('data', stdout.receive)
    child.stderr.on('data', stderr.receive)
    child.on('error', (error) => {
      stderr.add(`\n${error.message}`)
      settle(null)
    })
    // What it printed last may still be on its way, or lie unread when this process stood still meanwhile.
    child.on('exit', (exitCode) => {
      grace ??= setTimeout(() => setImmediate(settle, exitCode), EXIT_GRACE_MS)
    })
    child.on('close', settle)
    if (signal?.aborted) end()
    else signal?.addEventListener('abort', end)
  })

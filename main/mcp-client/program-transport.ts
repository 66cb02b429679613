import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import {
  type JSONRPCMessage,
  ReadBuffer,
  serializeMessage,
  type Transport,
} from '@modelcontextprotocol/client'
import spawn from 'cross-spawn'
import { endProgramTree } from '#main/node'

/** How long a server has to end by itself once it is told nothing more. */
const FAREWELL_MS = 500
/** Variables by which programs find themselves and their files. All others are Norvanta's own. */
const inherited =
  /^(?:PATH|PATHEXT|HOME|USER|LOGNAME|SHELL|TERM|LANG|LC_\w+|TMPDIR|TEMP|TMP|APPDATA|LOCALAPPDATA|PROGRAMDATA|PROGRAMFILES\S*|HOMEDRIVE|HOMEPATH|USERNAME|USERPROFILE|SYSTEMDRIVE|SYSTEMROOT|WINDIR|COMSPEC|PROCESSOR_ARCHITECTURE)$/i
/** Where people have their tools there. A program that was started from the Dock doesn't know of them. */
const pathOnMac = (): { readonly PATH?: string } => {
  if (process.platform !== 'darwin') return {}
  const folders = ['/opt/homebrew/bin', '/usr/local/bin', join(homedir(), '.local/bin')]
  return { PATH: [process.env.PATH, ...folders].join(':') }
}

/** With which a shell ends that doesn't find the program it should run. */
const NOT_FOUND = 127

/** Characters that are kept of what a server complains about. Its end tells why it gave up. */
const LONGEST_COMPLAINT = 500

interface ServerProgram {
  readonly command: string
  readonly args: readonly string[]
  readonly env: Readonly<Record<string, string>>
}

/** Tells whoever ends what is left over, should this process be lost. */
export type NoteProgram = (pid: number, isRunning: boolean) => void

/** Ends what a program has left behind that had a group of its own. */
const endGroup = (pid: number): void => {
  if (process.platform === 'win32') return
  try {
    process.kill(-pid, 'SIGKILL')
  } catch {
    // Nobody is left.
  }
}

/** A server that is a program on this computer. Everything that it has started ends with it. */
export class ProgramTransport implements Transport {
  readonly #program: ServerProgram
  readonly #noteProgram: NoteProgram
  readonly #received = new ReadBuffer()
  #child: ChildProcess | null = null
  #closing: Promise<void> | null = null
  #complaint = ''
  /** A shell that began it has found nothing to begin. */
  #isMissing = false
  onmessage?: (message: JSONRPCMessage) => void
  onerror?: (error: Error) => void
  onclose?: () => void

  constructor(program: ServerProgram, noteProgram: NoteProgram = () => {}) {
    this.#program = program
    this.#noteProgram = noteProgram
  }

  /** Why there is no program, and the last lines that the server has written for people to read. */
  get complaint(): string {
    const missing = this.#isMissing ? `spawn ${this.#program.command} ENOENT` : ''
    return [missing, this.#complaint.trim()].filter(Boolean).join(': ')
  }

  async start(): Promise<void> {
    const { command, args, env } = this.#program
    const own = Object.entries({ ...process.env, ...pathOnMac() }).filter(([name]) => inherited.test(name))
    const child = spawn(command, [...args], {
      env: { ...Object.fromEntries(own), ...env },
      stdio: 'pipe',
      windowsHide: true,
      // A group of its own, so that all of it can be ended.
      detached: process.platform !== 'win32',
    })
    this.#child = child
    const { pid } = child
    const endTree = () => {
      if (pid !== undefined) endProgramTree(pid)
    }
    child.stdout?.on('data', (chunk: Buffer) => this.#receive(chunk))
    child.stderr?.on('data', (chunk: Buffer) => {
      this.#complaint = `${this.#complaint}${chunk}`.slice(-LONGEST_COMPLAINT)
    })
    child.stdin?.on('error', (error) => this.onerror?.(error))
    child.on('error', (error: NodeJS.ErrnoException) => {
      // On Windows a shell begins every program. It ends like one that fails, but tells the name between quotation marks.
      const isNamed = [`'${command}'`, `"${command}"`].some((name) => this.#complaint.includes(name))
      this.#isMissing ||= pid !== undefined && error.code === 'ENOENT' && isNamed
      this.onerror?.(error)
    })
    child.on('exit', (code) => {
      this.#isMissing ||= code === NOT_FOUND
      process.off('exit', endTree)
      if (pid === undefined) return
      endGroup(pid)
      this.#noteProgram(pid, false)
    })
    child.on('close', () => this.onclose?.())
    // This process also ends when the application is lost, and nobody could stop the server then.
    process.once('exit', endTree)
    await once(child, 'spawn').catch((error) => {
      process.off('exit', endTree)
      throw error
    })
    if (pid !== undefined) this.#noteProgram(pid, true)
  }

  async send(message: JSONRPCMessage): Promise<void> {
    const input = this.#child?.stdin
    if (!input?.writable) throw new Error('The server has ended.')
    // One that reads nothing gets its time limit from whoever waits for an answer.
    input.write(serializeMessage(message))
  }

  /** Settles once the program is told to end for good, whoever asked first. */
  close(): Promise<void> {
    this.#closing ??= this.#end()
    return this.#closing
  }

  async #end(): Promise<void> {
    const child = this.#child
    if (!child?.pid) return
    this.#child = null
    if (child.exitCode !== null || child.signalCode !== null) return
    const hasEnded = once(child, 'exit')
    // On Windows nobody would find what it has started once it has ended by itself.
    if (process.platform !== 'win32') {
      child.stdin?.end()
      await Promise.race([hasEnded, pause(FAREWELL_MS)])
    }
    if (child.exitCode === null && child.signalCode === null) endProgramTree(child.pid)
  }

  /** A server that prints without end or without sense is of no use, and must not fill the memory. */
  #receive(chunk: Buffer): void {
    if (!this.#child) return
    try {
      this.#received.append(chunk)
    } catch (error) {
      this.onerror?.(error as Error)
      void this.close()
      return
    }
    for (;;) {
      try {
        const message = this.#received.readMessage()
        if (message === null) return
        this.onmessage?.(message)
      } catch (error) {
        this.onerror?.(error as Error)
      }
    }
  }
}

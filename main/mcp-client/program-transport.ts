import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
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
/** What programs need to find themselves and their files. Everything else of our own environment is ours. */
const inherited =
  /^(?:PATH|PATHEXT|HOME|USER|LOGNAME|SHELL|TERM|LANG|LC_\w+|TMPDIR|TEMP|TMP|APPDATA|LOCALAPPDATA|PROGRAMDATA|PROGRAMFILES\S*|HOMEDRIVE|HOMEPATH|USERNAME|USERPROFILE|SYSTEMDRIVE|SYSTEMROOT|WINDIR|COMSPEC|PROCESSOR_ARCHITECTURE)$/i

export interface ServerProgram {
  readonly command: string
  readonly args: readonly string[]
  readonly env: Readonly<Record<string, string>>
}

/** Tells whoever ends what is left over, should this process be lost. */
export type NoteProgram = (pid: number, isRunning: boolean) => void

/** A server that is a program on this computer. Everything that it has started ends with it. */
export class ProgramTransport implements Transport {
  readonly #program: ServerProgram
  readonly #noteProgram: NoteProgram
  readonly #received = new ReadBuffer()
  #child: ChildProcess | null = null
  onmessage?: (message: JSONRPCMessage) => void
  onerror?: (error: Error) => void
  onclose?: () => void

  constructor(program: ServerProgram, noteProgram: NoteProgram = () => {}) {
    this.#program = program
    this.#noteProgram = noteProgram
  }

  async start(): Promise<void> {
    const { command, args, env } = this.#program
    const own = Object.entries(process.env).filter(([name]) => inherited.test(name))
    const child = spawn(command, [...args], {
      env: { ...Object.fromEntries(own), ...env },
      stdio: ['pipe', 'pipe', 'ignore'],
      windowsHide: true,
      // A group of its own, so that all of it can be ended.
      detached: process.platform !== 'win32',
    })
    this.#child = child
    child.stdout?.on('data', (chunk: Buffer) => this.#receive(chunk))
    child.stdin?.on('error', (error) => this.onerror?.(error))
    child.on('error', (error) => this.onerror?.(error))
    child.on('close', () => {
      if (child.pid !== undefined) this.#noteProgram(child.pid, false)
      this.onclose?.()
    })
    await once(child, 'spawn')
    if (child.pid !== undefined) this.#noteProgram(child.pid, true)
  }

  async send(message: JSONRPCMessage): Promise<void> {
    const input = this.#child?.stdin
    if (!input?.writable) throw new Error('The server has ended.')
    if (!input.write(serializeMessage(message))) await once(input, 'drain')
  }

  async close(): Promise<void> {
    const child = this.#child
    if (!child?.pid) return
    this.#child = null
    const hasEnded = child.exitCode !== null || child.signalCode !== null
    child.stdin?.end()
    if (!hasEnded) await Promise.race([once(child, 'close'), pause(FAREWELL_MS)])
    // Also when the server itself is gone: what it started may still run.
    endProgramTree(child.pid)
  }

  /** A server that prints without end or without sense is of no use, and must not fill the memory. */
  #receive(chunk: Buffer): void {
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

import { linkSync, mkdirSync, readFileSync, rmSync, unlinkSync, writeFileSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { join } from 'node:path'
import { shortSocketPath } from '../lib/socket-path.ts'

/** What a second start tells the first. */
export interface SecondStart {
  readonly argv: readonly string[]
  readonly workingDirectory: string
  readonly additionalData: unknown
}

/** The process and when it started, since process numbers come back. */
const identityOf = (pid: number): string | undefined => {
  try {
    const stat = readFileSync(`/proc/${pid}/stat`, 'latin1')
    return `${pid} ${stat.slice(stat.lastIndexOf(')') + 2).split(' ')[19]}`
  } catch {
    return undefined
  }
}

/** Sees to it that an application runs once for each data folder, and passes on what further starts say. */
export class SingleInstance {
  readonly #lock: string
  readonly #socket: string
  #server: Server | undefined
  /** Settles when the first instance knows what it has to. */
  handedOver: Promise<void> = Promise.resolve()

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true })
    this.#lock = join(folder, 'instance.lock')
    this.#socket = shortSocketPath(folder, 'instance')
  }

  get isHeld(): boolean {
    return this.#server !== undefined
  }

  /** False when another process runs; that is told about this start. */
  request(start: SecondStart, onSecondStart: (start: SecondStart) => void): boolean {
    if (this.#server) return true
    if (!this.#take()) {
      this.handedOver = this.#handOver(start)
      return false
    }
    rmSync(this.#socket, { force: true })
    this.#server = createServer({ allowHalfOpen: true }, (client) => {
      const pieces: Buffer[] = []
      client.on('data', (piece: Buffer) => pieces.push(piece))
      client.on('error', () => client.destroy())
      client.on('end', () => {
        client.end('heard')
        onSecondStart(JSON.parse(Buffer.concat(pieces).toString('utf8')) as SecondStart)
      })
    })
    this.#server.on('error', (error) => console.error('[app] Further starts cannot be heard:', error.message))
    this.#server.listen(this.#socket)
    this.#server.unref()
    return true
  }

  release(): void {
    if (!this.#server) return
    this.#server.close()
    this.#server = undefined
    rmSync(this.#lock, { force: true })
  }

  /** A lock file appears whole or not at all, and one whose process has gone counts for nothing. */
  #take(): boolean {
    const own = `${this.#lock}.${process.pid}`
    writeFileSync(own, identityOf(process.pid) ?? '')
    try {
      for (let attempt = 0; attempt < 5; attempt++) {
        try {
          linkSync(own, this.#lock)
          return true
        } catch {
          const holder = this.#read()
          if (holder === undefined) continue
          if (holder === identityOf(Number.parseInt(holder, 10))) return false
          if (this.#read() === holder) rmSync(this.#lock, { force: true })
        }
      }
      return false
    } finally {
      unlinkSync(own)
    }
  }

  #read(): string | undefined {
    try {
      return readFileSync(this.#lock, 'utf8')
    } catch {
      return undefined
    }
  }

  #handOver(start: SecondStart): Promise<void> {
    return new Promise((resolve) => {
      const client = connect(this.#socket)
      client.setTimeout(5000, () => client.destroy())
      client.on('connect', () => client.end(JSON.stringify(start)))
      client.on('data', () => undefined)
      client.on('error', (error) =>
        console.error('[app] The running instance does not answer:', error.message),
      )
      client.on('close', () => resolve())
    })
  }
}

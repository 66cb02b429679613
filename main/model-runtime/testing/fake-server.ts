import { EventEmitter } from 'node:events'
import { createServer, type Server } from 'node:http'
import { PassThrough } from 'node:stream'
import type { FakeClock } from '#main/shell/testing'

/** How a build of a server behaves. Without a word it works. */
export interface ServerBehaviour {
  readonly exits?: number
  readonly says?: string
  readonly isUnhealthy?: boolean
  readonly ignoresTermination?: boolean
}

/** A server without a process: it listens where the command line says. */
export class FakeServer extends EventEmitter {
  readonly pid = 1
  readonly stdout = new PassThrough()
  readonly stderr = new PassThrough()
  exitCode: number | null = null
  signalCode: string | null = null
  readonly args: readonly string[]
  readonly env: Readonly<Partial<Record<string, string>>>
  readonly signals: string[] = []
  readonly #http: Server
  readonly #behaviour: ServerBehaviour

  constructor(
    args: readonly string[],
    env: FakeServer['env'],
    behaviour: ServerBehaviour,
    answersOf: (server: FakeServer) => Readonly<Record<string, object>>,
  ) {
    super()
    this.args = args
    this.env = env
    this.#behaviour = behaviour
    this.#http = createServer((request, response) => {
      const answers: Record<string, object> = { '/health': { status: 'ok' }, ...answersOf(this) }
      response.end(JSON.stringify(answers[request.url ?? '']))
    })
    if (behaviour.says) this.stderr.write(`${behaviour.says}\n`)
    if (behaviour.exits !== undefined) setImmediate(() => this.end(behaviour.exits ?? 0))
    else if (!behaviour.isUnhealthy) this.#http.listen(Number(this.valueOf('--port')), '127.0.0.1')
  }

  override valueOf(option = ''): string | undefined {
    return this.args[this.args.indexOf(option) + 1]
  }

  kill(signal = 'SIGTERM'): boolean {
    this.signals.push(signal)
    if (signal === 'SIGKILL' || !this.#behaviour.ignoresTermination)
      setImmediate(() => this.end(null, signal))
    return true
  }

  end(code: number | null, signal: string | null = null): void {
    if (this.exitCode !== null || this.signalCode !== null) return
    this.exitCode = code
    this.signalCode = signal
    this.#http.closeAllConnections()
    this.#http.close()
    this.emit('close', code, signal)
  }
}

/** Lets time pass as fast as the work behind it allows. */
export const passTime = async <Result>(clock: FakeClock, work: Promise<Result>): Promise<Result> => {
  let isOver = false
  const end = () => {
    isOver = true
  }
  work.then(end, end)
  while (!isOver) {
    await clock.pass(250)
    await new Promise((resolve) => setTimeout(resolve, 1))
  }
  return work
}

import { type ChildProcess, fork } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import type { Answer, Task } from '../../recogniser/cli.ts'

type Handler = (request: Request) => Response | Promise<Response>

/** The program for speech that pages start, and the address where ours asks for what was said. */
const SCRIPT = '/engines/voice.js'
const SERVICE = '/engines/voice'
const standIn = fileURLToPath(new URL('../recogniser-page/voice-engine.js', import.meta.url))
const program = fileURLToPath(new URL('../recogniser/index.js', import.meta.url))

/** Puts the speech recogniser of this machine in the place of the one that pages bring along. */
export class VoiceEngine {
  readonly #waiting = new Map<number, (answer: Answer | null) => void>()
  #recogniser: ChildProcess | undefined
  #nextTask = 1

  /** Answers what is about speech; anything else goes to the application's own handler. */
  async answer(request: Request, handler: Handler): Promise<Response> {
    const { pathname, searchParams } = new URL(request.url)
    if (pathname === SERVICE && request.method === 'POST') return this.#serve(request, searchParams)
    const answer = await handler(request)
    if (pathname !== SCRIPT || searchParams.has('real') || !answer.ok) return answer
    await answer.body?.cancel()
    return new Response(await readFile(standIn), answer)
  }

  async #serve(request: Request, wanted: URLSearchParams): Promise<Response> {
    const action = wanted.get('action') as Task['action']
    const body = await request.arrayBuffer()
    const grammar = action === 'create' ? new TextDecoder().decode(body) : ''
    const answer = await this.#ask({
      action,
      recogniser: wanted.get('recogniser') ?? '',
      ...(grammar && { phrases: JSON.parse(grammar) as string[] }),
      ...(action === 'audio' && { audio: new Float32Array(body) }),
    })
    return answer ? Response.json(answer.heard) : new Response(null, { status: 502 })
  }

  #ask(task: Omit<Task, 'id'>): Promise<Answer | null> {
    const recogniser = this.#recogniser ?? this.#start()
    const id = this.#nextTask++
    return new Promise((resolve) => {
      this.#waiting.set(id, resolve)
      recogniser.send({ ...task, id }, (error) => error && this.#settle(id, null))
    })
  }

  #settle(id: number, answer: Answer | null): void {
    this.#waiting.get(id)?.(answer)
    this.#waiting.delete(id)
  }

  #start(): ChildProcess {
    const recogniser = fork(program, { serialization: 'advanced', execArgv: [] })
    this.#recogniser = recogniser
    recogniser.unref()
    recogniser.channel?.unref()
    recogniser.on('message', (answer: Answer) => this.#settle(answer.id, answer))
    recogniser.on('error', (error) => console.error('The speech recogniser failed:', error))
    recogniser.once('exit', () => {
      if (this.#recogniser === recogniser) this.#recogniser = undefined
      for (const id of [...this.#waiting.keys()]) this.#settle(id, null)
    })
    return recogniser
  }
}

import { rm } from 'node:fs/promises'
import { createLogger, JsonFile } from '#main/node'
import { initializeQueue } from '#shared/lib'

const logger = createLogger('[LlamaServerManager]')

interface Note {
  readonly pid: number
  readonly url: string
  /** Only the server that we started knows it: a process of the same number is left alone. */
  readonly apiKey: string
}

const ANSWER_TIMEOUT_MS = 2000

const isNote = (value: unknown): value is Note => {
  const { pid, url, apiKey } = (value ?? {}) as Partial<Record<keyof Note, unknown>>
  return typeof pid === 'number' && pid > 0 && typeof url === 'string' && typeof apiKey === 'string'
}

const isAnswered = async (url: string, apiKey: string): Promise<boolean> => {
  const answer = await fetch(`${url}/props`, {
    headers: { authorization: `Bearer ${apiKey}` },
    signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS),
  }).catch(() => null)
  await answer?.body?.cancel()
  return answer?.ok ?? false
}

/**
 * Remembers the server that runs. When Norvanta itself is killed, the server goes on and holds gigabytes that
 * nobody can give back; the next start finds and ends it.
 */
export class LeftoverServer {
  readonly #file: JsonFile
  readonly #queue = initializeQueue()

  constructor(path: string) {
    this.#file = new JsonFile(path)
  }

  note(note: Note): void {
    this.#change(() => this.#file.write(note))
  }

  forget(): void {
    this.#change(() => rm(this.#file.path, { force: true }))
  }

  /** Ends what a former run of Norvanta left behind. */
  async end(): Promise<void> {
    await this.#queue.run(async () => {
      const note = await this.#file.read().catch(() => null)
      if (!isNote(note)) return
      const { pid, url, apiKey } = note
      // Another program may have the port by now, and answer whatever it is asked.
      if ((await isAnswered(url, apiKey)) && !(await isAnswered(url, 'no key'))) {
        logger.warn(`Ending the server that a former run left behind (${pid})`)
        process.kill(pid, 'SIGKILL')
      }
      await rm(this.#file.path, { force: true })
    })
  }

  #change(change: () => Promise<void>): void {
    this.#queue.run(change).catch((error: unknown) => logger.warn('could not note the running server', error))
  }
}

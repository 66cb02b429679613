import { rm } from 'node:fs/promises'
import { createLogger, JsonFile, runTool, type ToolRunner } from '#main/node'
import { initializeQueue } from '#shared/lib'

const logger = createLogger('[LeftoverServer]')

interface ServerNote {
  readonly pid: number
  readonly url: string
  /** What only the server that we started has: a process of the same number is left alone. */
  readonly mark: string
}

/** Whether the process that has the number now is still the server that we started. */
type Recognise = (note: ServerNote) => Promise<boolean>

/** Norvanta starts while the computer has much to do, and a server that isn't known again stays for ever. */
const ANSWER_TIMEOUT_MS = 5000

const isNote = (value: unknown): value is ServerNote => {
  const { pid, url, mark } = (value ?? {}) as Partial<Record<keyof ServerNote, unknown>>
  return typeof pid === 'number' && pid > 0 && typeof url === 'string' && typeof mark === 'string'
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
 * Knows the server of language models by its key. Another program may have the port by now, and answer whatever
 * it is asked.
 */
export const answersToKey: Recognise = async ({ url, mark }) =>
  (await isAnswered(url, mark)) && !(await isAnswered(url, 'no key'))

/** Knows a server by what it was started with. Windows ends the programs of an application with it. */
export const startedWith =
  (platform: NodeJS.Platform, run: ToolRunner = runTool): Recognise =>
  async ({ pid, mark }) =>
    platform !== 'win32' && (await run('ps', ['-ww', '-o', 'args=', '-p', String(pid)])).includes(mark)

/**
 * Remembers the server that runs. When Norvanta itself is killed, the server goes on and holds gigabytes that
 * nobody can give back; the next start finds and ends it.
 */
export class LeftoverServer {
  readonly #file: JsonFile
  readonly #isOurs: Recognise
  readonly #queue = initializeQueue()

  constructor(path: string, isOurs: Recognise) {
    this.#file = new JsonFile(path)
    this.#isOurs = isOurs
  }

  note(note: ServerNote): void {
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
      if (await this.#isOurs(note).catch(() => false)) {
        logger.warn(`Ending the server that a former run left behind (${note.pid})`)
        process.kill(note.pid, 'SIGKILL')
      }
      await rm(this.#file.path, { force: true })
    })
  }

  #change(change: () => Promise<void>): void {
    this.#queue.run(change).catch((error: unknown) => logger.warn('could not note the running server', error))
  }
}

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

const ANSWER_TIMEOUT_MS = 5000
/** Norvanta starts while the computer has much to do, and a server that isn't known again stays for ever. */
const TRIES = 6
const OK = 200
const UNAUTHORIZED = 401

const isNote = (value: unknown): value is ServerNote => {
  const { pid, url, mark } = (value ?? {}) as Partial<Record<keyof ServerNote, unknown>>
  return typeof pid === 'number' && pid > 0 && typeof url === 'string' && typeof mark === 'string'
}

/** The status with which the server answers to the key. Only one that is slow is asked again. */
const statusFor = async (url: string, apiKey: string, tries = TRIES): Promise<number> => {
  try {
    const { status, body } = await fetch(`${url}/props`, {
      headers: { authorization: `Bearer ${apiKey}` },
      signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS),
    })
    await body?.cancel()
    return status
  } catch (error) {
    if (tries === 1 || (error as Error).name !== 'TimeoutError') throw error
    return statusFor(url, apiKey, tries - 1)
  }
}

/**
 * Knows the server of language models by its key. Another program may have the port by now, and answer whatever
 * it is asked, or fail now and then: only a refusal of the wrong key tells that the right one counts.
 */
export const answersToKey: Recognise = async ({ url, mark }) =>
  (await statusFor(url, mark)) === OK && (await statusFor(url, 'no key')) === UNAUTHORIZED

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

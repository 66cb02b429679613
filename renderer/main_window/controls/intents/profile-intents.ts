import { useCurrentDeviceStore } from '#renderer/controls/devices'
import type { DetectedIntents, NluService } from '#shared/command-engine'
import type { CustomControl, UserDeviceProfile } from '#shared/devices'
import { convertProfileToCorpus, entitiesOf, validateEntityForIntent } from './corpus.ts'
import type { IntentAnswer, IntentRequest } from './intent-worker.ts'

type Waiter = (answer: IntentAnswer) => void

/** Guesses by what the current profile and the controls offer. Learning takes a while, so a worker does it. */
export class ProfileIntents implements NluService {
  #worker: Worker | undefined
  readonly #waiting = new Map<number, Waiter>()
  #nextId = 1
  /** Of what was learnt last. */
  #learntKey = ''

  async detectIntent(
    text: string,
    profile: UserDeviceProfile,
    controls: readonly CustomControl[],
    profiles: readonly UserDeviceProfile[],
  ): Promise<DetectedIntents> {
    const { installedAppNames } = useCurrentDeviceStore.getState()
    const { id, modifiedDate, configuration, defaultLocale } = profile
    const sizes = [configuration.macros?.length, controls.length, installedAppNames.length, profiles.length]
    const key = [modifiedDate, id, defaultLocale, ...sizes].join('-')
    const corpus =
      key === this.#learntKey
        ? undefined
        : convertProfileToCorpus(profile, controls, entitiesOf(installedAppNames, profiles))
    this.#learntKey = key
    const { intents, error } = await this.#ask({ text, ...(corpus && { corpus }) })
    if (intents) return validateEntityForIntent(intents)
    // The next phrase tries again.
    this.#learntKey = ''
    throw new Error(error)
  }

  #ask(request: Omit<IntentRequest, 'id'>): Promise<IntentAnswer> {
    const worker = this.#worker ?? this.#start()
    const id = this.#nextId++
    return new Promise((resolve) => {
      this.#waiting.set(id, resolve)
      worker.postMessage({ id, ...request })
    })
  }

  #start(): Worker {
    const worker = new Worker(new URL('./intent-worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = ({ data }: MessageEvent<IntentAnswer>) => this.#settle(data)
    worker.onerror = ({ message }) => {
      for (const id of [...this.#waiting.keys()]) this.#settle({ id, error: message })
    }
    this.#worker = worker
    return worker
  }

  #settle(answer: IntentAnswer): void {
    this.#waiting.get(answer.id)?.(answer)
    this.#waiting.delete(answer.id)
  }
}

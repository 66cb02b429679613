import type { Page } from 'playwright-core'
import { eventually } from '../norvanta.ts'
import type { Microphone } from './microphone.ts'

/**
 * For the page, which starts its recogniser as a worker: notes each utterance as it was understood, and plays one. A
 * recogniser that is asked to finish only hears again what was said. Nobody listens to one that was removed.
 */
const noteUtterances = `
  window.utterances = []
  window.understand = undefined
  window.Worker = class extends Worker {
    finished = new Set()
    constructor(...args) {
      super(...args)
      this.addEventListener('message', ({ data }) => {
        if (data?.event === 'result' && !this.finished.has(data.recognizerId)) utterances.push(data.result.text)
      })
    }
    postMessage(message, ...rest) {
      const { action, recognizerId } = message ?? {}
      if (action === 'retrieveFinalResult') this.finished.add(recognizerId)
      if (action === 'retrieveFinalResult' || action === 'remove') window.understand = undefined
      if (action === 'audioChunk')
        window.understand = (text) =>
          this.dispatchEvent(
            new MessageEvent('message', { data: { event: 'result', recognizerId, result: { text } } }),
          )
      super.postMessage(message, ...rest)
    }
  }
  undefined
`

/** "open xterm" sounds as "open x term" does, and "too" as "two". */
const soundOf = (text: string) => text.replace(/\btoo?\b/g, 'two').replaceAll(' ', '')

/** Somebody who talks to a window and notices what was understood. */
export class Speaker {
  readonly #page: Page
  readonly #microphone: Microphone

  private constructor(page: Page, microphone: Microphone) {
    this.#page = page
    this.#microphone = microphone
  }

  /** Before the window listens for the first time. */
  static async before(page: Page, microphone: Microphone): Promise<Speaker> {
    await page.evaluate(noteUtterances)
    return new Speaker(page, microphone)
  }

  /** Settles with what was understood, however long that takes; empty when nothing was. */
  async utter(phrase: string, voice?: string): Promise<string> {
    const before = (await this.#utterances()).length
    await this.#microphone.say(phrase, voice)
    const isHeard = async () => (await this.#utterances()).length > before
    await eventually(`The end of "${phrase}"`, isHeard, 30_000).catch(() => undefined)
    return (await this.#utterances()).slice(before).join(' ').trim()
  }

  /**
   * Says a command until it is understood, as people do: on a busy machine the sound may have gaps. What was
   * understood isn't said again, however late it acts, or it would act twice.
   */
  async say(phrase: string, isDone: () => Promise<boolean> | boolean, voice?: string): Promise<void> {
    for (let attempt = 1; ; attempt++) {
      const heard = await this.utter(phrase, voice)
      if (soundOf(heard).includes(soundOf(phrase))) return void (await eventually(`"${phrase}" acts`, isDone))
      if (attempt === 8) throw new Error(`"${phrase}" was said ${attempt} times, last heard as "${heard}"`)
    }
  }

  /** Has the window act on a text as if it had been said and understood, where it isn't about what is heard. */
  async isUnderstoodAs(text: string): Promise<void> {
    const understand = `understand !== undefined && (understand(${JSON.stringify(text)}), true)`
    await eventually('A recogniser that listens', () => this.#page.evaluate(understand))
  }

  #utterances(): Promise<string[]> {
    return this.#page.evaluate('utterances')
  }
}

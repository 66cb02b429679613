import type { UtilityProcess } from 'electron'
import type { KeyboardWorkerMessage, KeyboardWorkerRequest } from '#main/keyboardWorker'
import type { Clock } from '#shared/lib'

const ATTEMPTS = 3
const ANSWER_TIMEOUT_MS = 10_000
/** Most keys go up again at once, and need nobody to stand by. */
const STANDBY_AFTER_MS = 250

/** A worker that does nothing but release keys, once. */
class Helper {
  readonly #process: UtilityProcess
  readonly #clock: Clock
  readonly #isReady: Promise<boolean>
  readonly #isReleased: Promise<boolean>

  constructor(process: UtilityProcess, clock: Clock) {
    this.#process = process
    this.#clock = clock
    const ended = new Promise<false>((resolve) => process.on('exit', () => resolve(false)))
    const told = <Type extends KeyboardWorkerMessage['type']>(type: Type) =>
      new Promise<Extract<KeyboardWorkerMessage, { type: Type }>>((resolve) =>
        process.on('message', (message: KeyboardWorkerMessage) => {
          if (message.type === type) resolve(message as Extract<KeyboardWorkerMessage, { type: Type }>)
        }),
      )
    this.#isReady = Promise.race([ended, told('ready').then(() => true)])
    this.#isReleased = Promise.race([ended, told('result').then(({ success }) => success)])
  }

  /** True when it said that the keys are up. */
  async release(keys: readonly string[]): Promise<boolean> {
    const stopTimer = this.#clock.after(ANSWER_TIMEOUT_MS, () => this.#process.kill())
    if (await this.#isReady) this.#post({ type: 'release-keys', keys })
    const isReleased = await this.#isReleased
    stopTimer()
    this.end()
    return isReleased
  }

  end(): void {
    this.#post({ type: 'terminate' })
  }

  #post(request: KeyboardWorkerRequest): void {
    this.#process.postMessage(request)
  }
}

/**
 * Releases keys that a dead worker left down. The next regular worker comes only after a pause, and until then
 * a key that stays down would do harm; so a helper stands by for those who hold keys at all.
 */
export class KeyRescue {
  readonly #fork: () => UtilityProcess
  readonly #clock: Clock
  #standby: Helper | null = null
  #cancelStandby: (() => void) | null = null

  constructor(fork: () => UtilityProcess, clock: Clock) {
    this.#fork = fork
    this.#clock = clock
  }

  /** Whether any key is down now. */
  follow(isHolding: boolean): void {
    if (this.#standby || isHolding === (this.#cancelStandby !== null)) return
    this.#cancelStandby?.()
    this.#cancelStandby = isHolding ? this.#clock.after(STANDBY_AFTER_MS, () => this.#standBy()) : null
  }

  /** False when not even this worked. */
  async release(keys: readonly string[]): Promise<boolean> {
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const helper = this.#standby ?? this.#start()
      this.#standby = null
      if (!(await helper.release(keys))) continue
      this.#standBy()
      return true
    }
    return false
  }

  #standBy(): void {
    this.#cancelStandby = null
    this.#standby ??= this.#start()
  }

  #start(): Helper {
    return new Helper(this.#fork(), this.#clock)
  }
}

import { type Clock, type SerialQueue, systemClock } from '#shared/lib'
import { type Automation, MissingKeyError } from './automation/index.ts'
import { distinctKeys, targetOf } from './key-names.ts'
import type { Pointer } from './pointer.ts'

interface KeyServices {
  readonly automation: Pick<Automation, 'keyToggle' | 'mouseToggle'>
  readonly platform: NodeJS.Platform
  /** What goes through it is never torn apart by somebody else's keys. */
  readonly strokes: SerialQueue
  readonly pointer: Pick<Pointer, 'pressThere'>
  readonly clock?: Clock
}

/** While the system asks a question of its own, as for an administrator's password, it lets no key up. */
const TRY_AGAIN_MS = 500

/** Keys that somebody keeps down: latched, or for some time. */
class Hold {
  readonly keys = new Set<string>()
  /** None of them is down any more. */
  readonly ended: Promise<void>
  end: () => void = () => undefined

  constructor() {
    this.ended = new Promise((resolve) => {
      this.end = resolve
    })
  }
}

/** Presses and releases keys, and knows which are down. */
export class Keys {
  readonly #services: KeyServices
  readonly #clock: Clock
  readonly #holds = new Set<Hold>()
  /** What the system was told to press, here or by a worker that has died, and hasn't let up since. */
  readonly #down = new Set<string>()
  #stopTrying: () => void = () => undefined

  constructor(services: KeyServices) {
    this.#services = services
    this.#clock = services.clock ?? systemClock
  }

  /** Also those that nobody wants down any more, but that would not go up. */
  get held(): string[] {
    return [...new Set([...this.#wanted, ...this.#down])]
  }

  get #wanted(): string[] {
    return [...this.#holds].flatMap(({ keys }) => [...keys])
  }

  /**
   * Taps the keys, or keeps them down for a time or until they are released. False when that time was cut
   * short, and when `isWanted` takes the press back right before it. It also passes when there is no key: a gamepad's
   * buttons may be held meanwhile.
   */
  async press(
    names: readonly string[],
    holdTimeMs: number,
    isLatch: boolean,
    isWanted: () => Promise<boolean> = async () => true,
  ): Promise<boolean> {
    const hold = new Hold()
    const isTimed = holdTimeMs > 0
    const isPressed = await this.#services.strokes.run(async () => {
      if (!(await isWanted())) return false
      await this.#pressFor(hold, distinctKeys(names))
      if (!isTimed && !isLatch) await this.#end(hold)
      return true
    })
    if (!isTimed || !isPressed) return isPressed
    const passed = new Promise<boolean>((resolve) => this.#clock.after(holdTimeMs, () => resolve(true)))
    const isComplete = await Promise.race([passed, hold.ended.then(() => false)])
    await this.#services.strokes.run(() => this.#end(hold))
    return isComplete
  }

  /** Also keys that nobody here holds: another worker may have died with them. */
  async release(names: readonly string[]): Promise<boolean> {
    await this.#services.strokes.run(() => {
      const keys = distinctKeys(names)
      for (const key of keys) this.#down.add(key)
      return this.#release(keys)
    })
    return true
  }

  async toggle(names: readonly string[]): Promise<boolean> {
    await this.#services.strokes.run(async () => {
      const { held } = this
      const keys = distinctKeys(names)
      await this.#release(keys.filter((key) => held.includes(key)))
      await this.#pressFor(
        new Hold(),
        keys.filter((key) => !held.includes(key)),
      )
    })
    return true
  }

  async releaseAll(): Promise<boolean> {
    await this.#services.strokes.run(() => this.#release(this.held))
    return true
  }

  /** Releases everything without waiting for anybody. */
  letGo(): void {
    for (const key of this.held) this.#turn(key, 'up').catch(() => undefined)
  }

  async #pressFor(hold: Hold, keys: readonly string[]): Promise<void> {
    if (keys.length === 0) return
    const wanted = this.#wanted
    this.#holds.add(hold)
    try {
      for (const key of keys) {
        hold.keys.add(key)
        if (!wanted.includes(key)) await this.#turn(key, 'down')
      }
    } catch (error) {
      await this.#end(hold)
      throw error
    }
  }

  /** Its keys go up, unless somebody else holds them too. */
  async #end(hold: Hold): Promise<void> {
    this.#holds.delete(hold)
    const wanted = this.#wanted
    await this.#allUp([...hold.keys].filter((key) => !wanted.includes(key)))
  }

  async #release(keys: readonly string[]): Promise<void> {
    for (const hold of this.#holds) {
      for (const key of keys) hold.keys.delete(key)
      if (hold.keys.size > 0) continue
      this.#holds.delete(hold)
      hold.end()
    }
    await this.#allUp(keys)
  }

  /** In the opposite order of pressing. One that fails doesn't leave the others down. */
  async #allUp(keys: readonly string[]): Promise<void> {
    const failures: unknown[] = []
    for (const key of [...keys].reverse())
      try {
        await this.#turn(key, 'up')
      } catch (error) {
        if (error instanceof MissingKeyError) this.#down.delete(key)
        failures.push(error)
      }
    if (failures.length === 0) return
    this.#tryAgain()
    throw failures[0]
  }

  /** A key that stays down would change whatever the person does next. */
  #tryAgain(): void {
    this.#stopTrying()
    this.#stopTrying = this.#clock.after(TRY_AGAIN_MS, () => {
      const release = () => {
        const wanted = this.#wanted
        return this.#allUp([...this.#down].filter((key) => !wanted.includes(key)))
      }
      this.#services.strokes.run(release).catch(() => undefined)
    })
  }

  async #turn(name: string, direction: 'down' | 'up'): Promise<void> {
    const { automation, platform, pointer } = this.#services
    const target = targetOf(name, platform)
    const turn = async () => {
      if ('button' in target) await automation.mouseToggle(direction, target.button)
      else await automation.keyToggle(target.key, direction, [])
      if (direction === 'down') this.#down.add(name)
      else this.#down.delete(name)
    }
    await ('button' in target && direction === 'down' ? pointer.pressThere(turn) : turn())
  }
}

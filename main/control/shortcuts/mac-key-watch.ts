import { createLogger } from '#main/node'
import { type Clock, systemClock } from '#shared/lib'
import type { PressListener, PressWatch } from './input-hook.ts'

const services = '/System/Library/Frameworks/ApplicationServices.framework/ApplicationServices'
/** A modifier counts whoever holds it, also a keyboard on the screen. */
const ANYBODY = 0
/** Anything else doesn't when a program types it, such as the words that somebody dictated before. */
const HARDWARE = 1
/** The modifiers by macOS' number for each, and by that of the input hook. */
const modifiers = [
  [59, 29],
  [62, 3613],
  [58, 56],
  [61, 3640],
  [56, 42],
  [60, 54],
  [55, 3675],
  [54, 3676],
] as const
const Happening = { leftButton: 1, rightButton: 3, keyDown: 10, keyUp: 11, otherButton: 25 } as const
/** Stands for every key that is no modifier. */
const OTHER_KEY = -1
/** Short enough that nobody notices the wait. */
const LOOK_MS = 50
const logger = createLogger('[MacKeyWatch]:')

type Library = ReturnType<typeof import('koffi')['load']>

/** What is down, and how often anything else has been pressed so far. */
const openKeys = (library: Library) => {
  const isDown: (source: number, key: number) => boolean = library.func(
    'bool CGEventSourceKeyState(int source, uint16_t key)',
  )
  const countOf: (source: number, type: number) => number = library.func(
    'uint32_t CGEventSourceCounterForEventType(int source, uint32_t type)',
  )
  const count = (...types: readonly number[]) => types.reduce((sum, type) => sum + countOf(HARDWARE, type), 0)
  return () => ({
    held: modifiers.filter(([key]) => isDown(ANYBODY, key)).map(([, code]): number => code),
    downs: count(Happening.keyDown),
    ups: count(Happening.keyUp),
    clicks: count(Happening.leftButton, Happening.rightButton, Happening.otherButton),
  })
}

/**
 * Tells which modifiers are held on macOS, and that something else was pressed meanwhile. With the input hook every
 * key would wait for this process, in every program. This asks macOS what is down instead: nobody waits, and no key
 * stays held because a message got lost.
 */
export class MacKeyWatch implements PressWatch {
  readonly #loadLibrary: (path: string) => Library
  readonly #clock: Clock
  readonly #owners = new Set<string>()
  readonly #listeners = new Set<PressListener>()
  #stop: (() => void) | null = null

  /** The library is loaded when it is needed first. */
  constructor(loadLibrary: (path: string) => Library, clock: Clock = systemClock) {
    this.#loadLibrary = loadLibrary
    this.#clock = clock
  }

  acquireGlobalInputHook(owner: string): boolean {
    try {
      this.#stop ??= this.#start()
      this.#owners.add(owner)
    } catch (error) {
      logger.error(`failed to start for ${owner}`, error)
    }
    return this.#stop !== null
  }

  releaseGlobalInputHook(owner: string): void {
    if (!this.#owners.delete(owner) || this.#owners.size > 0) return
    this.#stop?.()
    this.#stop = null
  }

  onInput(listener: PressListener): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  /** Returns the function that ends it. */
  #start(): () => void {
    const look = openKeys(this.#loadLibrary(services))
    let before = { ...look(), held: [] as readonly number[] }
    const follow = () => {
      stopTimer = this.#clock.after(LOOK_MS, follow)
      const now = look()
      const pressed = now.held.filter((code) => !before.held.includes(code))
      const released = before.held.filter((code) => !now.held.includes(code))
      const { downs, ups, clicks } = before
      before = now
      // In this order a modifier never seems to be held alone when something was pressed with it.
      for (const listener of this.#listeners) {
        for (const code of pressed) listener.keyDown(code)
        if (now.downs !== downs) listener.keyDown(OTHER_KEY)
        if (now.clicks !== clicks) listener.mouseDown()
        if (now.ups !== ups) listener.keyUp(OTHER_KEY)
        for (const code of released) listener.keyUp(code)
      }
    }
    let stopTimer = this.#clock.after(LOOK_MS, follow)
    return () => stopTimer()
  }
}

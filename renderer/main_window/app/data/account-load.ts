import type { AccountPiece } from '#renderer/session'
import type { ApiResult } from '#shared/cloud'

type Kind = ApiResult['resultType']

interface Surroundings {
  /** Whether the cloud would let us in; renews the session where that is needed. */
  hasAccess(): boolean
  renewAccess(): Promise<boolean>
}

/** Nobody waits for more than 15 s; the copies and the first picture need a moment of them. */
const LIMIT_MS = 14_000
const FIRST_PAUSE_MS = 5000
const LONGEST_PAUSE_MS = 300_000

/** Begins when the time is over, or when the cloud left a question without an answer: nobody waits for it any more. */
class Silence {
  hasBegun = false
  readonly begun: Promise<'late'>
  readonly #timer: ReturnType<typeof setTimeout>
  #tell: (kind: 'late') => void = () => undefined

  /** In the time of `performance.now()`. */
  constructor(atLatest: number) {
    this.begun = new Promise((resolve) => {
      this.#tell = resolve
    })
    this.#timer = setTimeout(() => this.begin(), Math.max(0, atLatest - performance.now()))
  }

  begin(): void {
    this.hasBegun = true
    this.#tell('late')
  }

  end(): void {
    clearTimeout(this.#timer)
  }
}

const isSilence = (kind: Kind) => kind === 'NoResponse' || kind === 'Offline'

/**
 * Brings the account into the window: from the cloud, one round after another, and as soon as that takes
 * too long from the copies on this computer. What the cloud still owes is fetched behind the page.
 */
export class AccountLoad {
  readonly #rounds: readonly (readonly AccountPiece[])[]
  readonly #pieces: readonly AccountPiece[]
  readonly #surroundings: Surroundings
  /** What didn't come from the cloud yet, some of it still on its way. */
  readonly #owed = new Map<AccountPiece, Promise<Kind> | null>()
  #isCatchingUp = false
  #isStopped = false
  #wake: (() => void) | undefined

  /** The pieces of a round are asked for together. They need nothing of one another, only of earlier rounds. */
  constructor(rounds: readonly (readonly AccountPiece[])[], surroundings: Surroundings) {
    this.#rounds = rounds
    this.#pieces = rounds.flat()
    this.#surroundings = surroundings
  }

  /** Ends at most 15 s after the person began to wait. */
  async load(waitingSince: number): Promise<void> {
    const silence = new Silence(waitingSince + LIMIT_MS)
    if (!this.#surroundings.hasAccess()) silence.begin()
    for (const round of this.#rounds) {
      if (this.#isStopped) break
      for (const piece of round) this.#owed.set(piece, null)
      await Promise.all(
        round.filter((piece) => !piece.isBackground).map((piece) => this.#load(piece, silence)),
      )
    }
    silence.end()
  }

  /** Everything anew, for when changes may have been missed. */
  refresh(): void {
    for (const piece of this.#pieces) if (!this.#owed.has(piece)) this.#owed.set(piece, null)
    void this.catchUp()
  }

  /** Fetches what is owed until all of it is there. */
  async catchUp(): Promise<void> {
    this.#wake?.()
    if (this.#isCatchingUp) return
    this.#isCatchingUp = true
    window.addEventListener('online', this.#goOn)
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      await this.#fetchOwed()
      if (this.#owed.size === 0 || this.#isStopped) break
      await this.#rest(pause)
      if (this.#isStopped) break
    }
    window.removeEventListener('online', this.#goOn)
    this.#isCatchingUp = false
  }

  stop(): void {
    this.#isStopped = true
    this.#wake?.()
  }

  async #load(piece: AccountPiece, silence: Silence): Promise<void> {
    if (!silence.hasBegun) {
      const answer = this.#ask(piece)
      const kind = await Promise.race([answer, silence.begun])
      if (kind === 'Ok') {
        this.#owed.delete(piece)
        return
      }
      if (kind === 'late') this.#owed.set(piece, answer)
      else if (isSilence(kind)) silence.begin()
    }
    await piece.fromStorage?.()
  }

  async #fetchOwed(): Promise<void> {
    // In their order, which the map may have lost.
    for (const piece of this.#pieces) {
      const underway = this.#owed.get(piece)
      if (this.#isStopped || underway === undefined) continue
      if (!underway && !this.#surroundings.hasAccess() && !(await this.#surroundings.renewAccess())) return
      const kind = await (underway ?? this.#ask(piece))
      if (kind === 'Ok') this.#owed.delete(piece)
      else this.#owed.set(piece, null)
      if (!underway && isSilence(kind)) return
    }
  }

  async #ask(piece: AccountPiece): Promise<Kind> {
    try {
      return (await piece.fromCloud()).resultType
    } catch (error) {
      console.error(`[DataLoader]: Loading ${piece.name} failed:`, error)
      return 'Unexpected'
    }
  }

  readonly #goOn = () => this.#wake?.()

  #rest(pauseMs: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.#wake?.(), pauseMs)
      this.#wake = () => {
        clearTimeout(timer)
        this.#wake = undefined
        resolve()
      }
    })
  }
}

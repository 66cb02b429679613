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

/** The answer, unless it takes longer. */
const within = async (answer: Promise<Kind>, limitMs: number): Promise<Kind | 'late'> => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<'late'>((resolve) => {
    timer = setTimeout(() => resolve('late'), Math.max(0, limitMs))
  })
  return Promise.race([answer, late]).finally(() => clearTimeout(timer))
}

const isSilence = (kind: Kind | 'late') => kind === 'late' || kind === 'NoResponse' || kind === 'Offline'

/**
 * Brings the account into the window: from the cloud, one piece after another, and as soon as that takes
 * too long from the copies on this computer. What the cloud still owes is fetched behind the page.
 */
export class AccountLoad {
  readonly #pieces: readonly AccountPiece[]
  readonly #surroundings: Surroundings
  /** What didn't come from the cloud yet, some of it still on its way. */
  readonly #owed = new Map<AccountPiece, Promise<Kind> | null>()
  #isCatchingUp = false
  #isStopped = false
  #wake: (() => void) | undefined

  constructor(pieces: readonly AccountPiece[], surroundings: Surroundings) {
    this.#pieces = pieces
    this.#surroundings = surroundings
  }

  /** Ends at most 15 s after the person began to wait. */
  async load(waitingSince: number): Promise<void> {
    let isCloudThere = this.#surroundings.hasAccess()
    for (const piece of this.#pieces) {
      if (this.#isStopped) return
      this.#owed.set(piece, null)
      if (piece.isBackground) continue
      if (isCloudThere) {
        const answer = this.#ask(piece)
        const kind = await within(answer, waitingSince + LIMIT_MS - performance.now())
        if (kind === 'late') this.#owed.set(piece, answer)
        isCloudThere = !isSilence(kind)
        if (kind === 'Ok') {
          this.#owed.delete(piece)
          continue
        }
      }
      await piece.fromStorage?.()
    }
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

import { programHasTakenKeys } from './program-in-front.ts'
import { asked, type Screen } from './screen.ts'

const FIRST_KEY = 8
const KEY_COUNT = 248

/** Where a symbol is on the keyboard. */
export interface Place {
  readonly key: number
  readonly isShifted: boolean
}

type Rows = readonly (readonly number[])[]

/**
 * Which key gives which symbol. Symbols that the keyboard lacks are put on keys that have none, two on each;
 * when those run out, the symbols that were wanted longest ago make room.
 */
export class Layout {
  readonly #screen: Screen
  readonly #places = new Map<number, Place>()
  #rows: number[][] = []
  /** Keys without symbols of their own, in the order of their last use. */
  #spareKeys: number[] = []
  /** Those among them that programs may still have to look up. */
  readonly #pending = new Set<number>()
  #isStale = true

  constructor(screen: Screen) {
    this.#screen = screen
    screen.listen((event) => {
      if (event.name === 'MappingNotify') this.#isStale = true
    })
  }

  /** The places of all these symbols, at most as many as there are spare keys. */
  async find(symbols: readonly number[]): Promise<ReadonlyMap<number, Place>> {
    if (this.#isStale) await this.#read()
    const missing = [...new Set(symbols)].filter((symbol) => !this.#places.has(symbol))
    const needed = new Set(symbols.map((symbol) => this.#places.get(symbol)?.key))
    const keys = this.#spareKeys.filter((key) => !needed.has(key)).slice(0, Math.ceil(missing.length / 2))
    if (keys.some((key) => this.#pending.has(key))) {
      await programHasTakenKeys(this.#screen)
      this.#pending.clear()
    }
    if (keys.length > 0) this.#put(missing, keys)
    const used = this.#spareKeys.filter((key) => needed.has(key) || keys.includes(key))
    for (const key of used) this.#pending.add(key)
    this.#spareKeys = [...this.#spareKeys.filter((key) => !used.includes(key)), ...used]
    return this.#places
  }

  /** In one change, since every program reads the whole layout again after each. */
  #put(symbols: readonly number[], keys: readonly number[]): void {
    keys.forEach((key, at) => {
      const [symbol = 0, shifted = symbol] = symbols.slice(at * 2, at * 2 + 2)
      const row = this.#rows[key - FIRST_KEY] ?? []
      for (const former of row) if (this.#places.get(former)?.key === key) this.#places.delete(former)
      row.fill(0).splice(0, 2, symbol, shifted)
      this.#places.set(shifted, { key, isShifted: true })
      this.#places.set(symbol, { key, isShifted: false })
    })
    const first = Math.min(...keys)
    const rows = this.#rows.slice(first - FIRST_KEY, Math.max(...keys) - FIRST_KEY + 1)
    this.#screen.x.ChangeKeyboardMapping(first, rows[0]?.length ?? 0, rows.flat())
  }

  async #read(): Promise<void> {
    const { x, root } = this.#screen
    this.#isStale = false
    const [rows, noted] = await Promise.all([
      asked<Rows>((answer) => x.GetKeyboardMapping(FIRST_KEY, KEY_COUNT, answer)),
      this.#screen.numbers(root, '_NORVANTA_SPARE_KEYS'),
    ])
    this.#rows = rows.map((row) => [...row])
    // A process before this one may have left symbols on them, so they are noted where all can read it.
    const spare =
      noted.length > 0
        ? noted
        : rows.flatMap((row, at) => (at > 0 && row.every((symbol) => symbol === 0) ? [at + FIRST_KEY] : []))
    if (noted.length === 0) this.#screen.setNumbers(root, '_NORVANTA_SPARE_KEYS', spare)
    const known = this.#spareKeys.filter((key) => spare.includes(key))
    // From the end, where the other keys are those of few keyboards.
    this.#spareKeys = [...spare.filter((key) => !known.includes(key)).reverse(), ...known]
    this.#places.clear()
    rows.forEach(([plain = 0, shifted = 0], at) => {
      const key = at + FIRST_KEY
      if (shifted && !this.#places.has(shifted)) this.#places.set(shifted, { key, isShifted: true })
      if (plain && this.#places.get(plain)?.isShifted !== false)
        this.#places.set(plain, { key, isShifted: false })
    })
  }
}

import { symbolOfCharacter, symbolOfKey } from './key-symbols.ts'
import { Layout } from './layout.ts'
import { asked, type Screen } from './screen.ts'

const PIECE = 16
/** In the state of keys and buttons. */
const CAPS_LOCK = 2
const CAPS_LOCK_ROW = 1
const NUM_LOCK_ROW = 4

/** Presses keys and types text, whatever the keyboard's layout has. */
export class Keyboard {
  readonly #screen: Screen
  readonly #layout: Layout

  constructor(screen: Screen) {
    this.#screen = screen
    this.#layout = new Layout(screen)
  }

  async toggle(name: string, direction: 'down' | 'up'): Promise<void> {
    const symbol = symbolOfKey(name)
    const place = (await this.#layout.find([symbol])).get(symbol)
    if (place) this.#turn(place.key, direction)
    await this.#screen.done()
  }

  /** Each character as it is: neither a lock nor a key that is held down changes it. */
  async type(text: string): Promise<void> {
    const symbols = [...text].map(symbolOfCharacter)
    const { held, shift, capsLock } = await this.#modifiers()
    for (let from = 0; from < symbols.length; from += PIECE) {
      const piece = symbols.slice(from, from + PIECE)
      const places = await this.#layout.find(piece)
      for (const key of held) this.#turn(key, 'up')
      if (capsLock) this.#tap(capsLock)
      for (const symbol of piece) {
        const place = places.get(symbol)
        if (!place) continue
        if (place.isShifted) this.#turn(shift, 'down')
        this.#tap(place.key)
        if (place.isShifted) this.#turn(shift, 'up')
      }
      if (capsLock) this.#tap(capsLock)
      for (const key of held) this.#turn(key, 'down')
      await this.#screen.done()
    }
  }

  async #modifiers() {
    const { x, root } = this.#screen
    const [rows, down, { keyMask }] = await Promise.all([
      asked<readonly (readonly number[])[]>((answer) => x.GetModifierMapping(answer)),
      asked<Buffer>((answer) => x.QueryKeymap(answer)),
      asked<{ readonly keyMask: number }>((answer) => x.QueryPointer(root, answer)),
    ])
    const isDown = (key: number) => key > 0 && ((down[key >> 3] ?? 0) & (1 << (key & 7))) !== 0
    const held = rows.flatMap((keys, row) =>
      row === CAPS_LOCK_ROW || row === NUM_LOCK_ROW ? [] : keys.filter(isDown),
    )
    const [shift = 0] = rows[0] ?? []
    const [capsLock = 0] = rows[CAPS_LOCK_ROW] ?? []
    return { held, shift, capsLock: keyMask & CAPS_LOCK ? capsLock : 0 }
  }

  #tap(key: number): void {
    this.#turn(key, 'down')
    this.#turn(key, 'up')
  }

  #turn(key: number, direction: 'down' | 'up'): void {
    const { FakeInput, KeyPress, KeyRelease } = this.#screen.test
    FakeInput(direction === 'down' ? KeyPress : KeyRelease, key, 0, 0, 0, 0)
  }
}

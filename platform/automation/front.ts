import { asked, type Screen } from './screen.ts'

/** The greatest number that stands for "no window" or for "whatever is under the pointer". */
const POINTER_ROOT = 1

/**
 * Knows which window the keys go to. The window manager notes the active window only after it has moved the
 * focus, and keys that come in between are in the new one already.
 */
export class Front {
  readonly #screen: Screen
  #last = { focus: 0, window: 0 }

  constructor(screen: Screen) {
    this.#screen = screen
  }

  /** 0 while there is none. */
  async window(): Promise<number> {
    const { x, root } = this.#screen
    const { focus } = await asked<{ readonly focus: number }>((answer) => x.GetInputFocus(answer))
    if (focus <= POINTER_ROOT || focus === root) return 0
    if (focus === this.#last.focus) return this.#last.window
    const window = await this.#programWindow(focus).catch(() => undefined)
    if (window === undefined) return focus
    this.#last = { focus, window }
    return window
  }

  /** Programs may give the focus to a part of their window. */
  async #programWindow(part: number): Promise<number | undefined> {
    const { x, root } = this.#screen
    const windows = await this.#screen.numbers(root, '_NET_CLIENT_LIST_STACKING')
    for (let id = part; id && id !== root; ) {
      if (windows.includes(id)) return id
      id = (await asked<{ readonly parent: number }>((answer) => x.QueryTree(id, answer))).parent
    }
    return undefined
  }
}

import type { EventEmitter } from 'node:events'
import { eventWith } from '../lib/event.ts'
import type { HeldKey, KeyInput } from '../wire/helper.ts'
import type { Frames, ScriptContext } from './frames.ts'
import type { PageLink } from './page-link.ts'
import { helperWorld } from './page-settings.ts'

/** The browser's numbers for what is held besides a key. */
const modifiersOf = ({ alt, control, meta, shift }: KeyInput): number =>
  (alt ? 1 : 0) | (control ? 2 : 0) | (meta ? 4 : 0) | (shift ? 8 : 0)

/** What a key that isn't pressed on a keyboard must be told to do. */
const editing: Readonly<Record<string, readonly string[]>> = {
  a: ['selectAll'],
  c: ['copy'],
  v: ['paste'],
  x: ['cut'],
  y: ['redo'],
  z: ['undo'],
}

/** Lets the application see keys before the page does, and keep them from it. */
export class Keys {
  readonly #emitter: EventEmitter
  readonly #link: PageLink
  readonly #frames: Frames

  constructor(emitter: EventEmitter, link: PageLink, frames: Frames) {
    this.#emitter = emitter
    this.#link = link
    this.#frames = frames
  }

  /** From now on the page's helper scripts ask about every key. */
  follow(): void {
    for (const context of this.#frames.contextsOf(helperWorld)) this.followIn(context)
  }

  followIn(context: ScriptContext): void {
    if (this.#emitter.listenerCount('before-input-event') > 0)
      void this.#run(context, 'norvantaAskKeys(true)')
  }

  isTaken(input: KeyInput): boolean {
    const event = eventWith({})
    this.#emitter.emit('before-input-event', event, input)
    return event.defaultPrevented
  }

  /** The page has been kept from a key that nobody wants: it gets it after all. */
  async giveBack(context: ScriptContext, { input, keyCode }: HeldKey): Promise<void> {
    await this.#run(context, `norvantaPassKey(${JSON.stringify(input.code)})`)
    const { key, code, isAutoRepeat: autoRepeat, location } = input
    this.#link.tell('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      key,
      code,
      autoRepeat,
      location,
      windowsVirtualKeyCode: keyCode,
      modifiers: modifiersOf(input),
      commands: input.control && !input.alt ? (editing[key.toLowerCase()] ?? []) : [],
    })
  }

  async #run({ id, session }: ScriptContext, expression: string): Promise<void> {
    await this.#link
      .command('Runtime.evaluate', { expression, contextId: id }, session)
      .catch(() => undefined)
  }
}

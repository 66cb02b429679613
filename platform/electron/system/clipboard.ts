import { Selection } from '../desktop/selection.ts'
import { runtime } from '../runtime.ts'

type Payload = string | Blob | Promise<string | Blob>

/** One thing on the clipboard, in all the forms in which it can be taken. */
export class ClipboardItem {
  readonly #payloads: Readonly<Record<string, Payload | (() => Promise<Blob>)>>

  constructor(payloads: Readonly<Record<string, Payload | (() => Promise<Blob>)>>) {
    this.#payloads = payloads
  }

  get types(): string[] {
    return Object.keys(this.#payloads)
  }

  async getType(type: string): Promise<Blob> {
    const payload = this.#payloads[type]
    if (payload === undefined) throw new Error(`The clipboard item has no ${type}`)
    const value = await (typeof payload === 'function' ? payload() : payload)
    return typeof value === 'string' ? new Blob([value], { type }) : value
  }
}

/** The clipboard that all programs share. */
export class Clipboard {
  readonly #name: string
  #selection: Selection | undefined

  constructor(name: string) {
    this.#name = name
  }

  /** Made when it is first used: most runs never touch it. */
  get #shared(): Selection {
    this.#selection ??= new Selection(runtime.desktop, this.#name)
    return this.#selection
  }

  async read(): Promise<ClipboardItem[]> {
    const types = await this.#shared.types()
    if (types.length === 0) return []
    const payloads = types.map((type) => [
      type,
      async () => new Blob([new Uint8Array((await this.#shared.read(type)) ?? [])], { type }),
    ])
    return [new ClipboardItem(Object.fromEntries(payloads))]
  }

  async readText(): Promise<string> {
    return (await this.#shared.read('text/plain'))?.toString('utf8') ?? ''
  }

  async has(type: string): Promise<boolean> {
    return (await this.#shared.types()).includes(type)
  }

  async write(items: readonly ClipboardItem[]): Promise<void> {
    const data = new Map<string, Buffer>()
    for (const item of items)
      for (const type of item.types)
        data.set(type, Buffer.from(await (await item.getType(type)).arrayBuffer()))
    await this.#shared.offer(data)
  }

  writeText(text: string): Promise<void> {
    // A page may have sent it, and anything with a length would be copied byte by byte.
    if (typeof text !== 'string') throw new TypeError('Only a text can be written as text')
    return this.#shared.offer(new Map([['text/plain', Buffer.from(text, 'utf8')]]))
  }

  clear(): void {
    this.#shared.offer(new Map()).catch(() => undefined)
  }
}

export const clipboard = new Clipboard('CLIPBOARD')

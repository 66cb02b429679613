import { eventMask, type XEvent } from 'x11'
import { standardAtoms } from './atoms.ts'
import { asked, type Desktop } from './desktop.ts'

/** Names under which other programs keep plain text; the first is what we ask for. */
const textTargets = ['UTF8_STRING', 'text/plain;charset=utf-8', 'STRING', 'TEXT', 'text/plain']
const plainText = 'text/plain'
/** One request carries no more than this. */
const pieceSize = 200_000
/**
 * A program that has stopped answering must not hold up everybody who pastes for ever. One that is only slow needs
 * its time: whoever pastes puts back what was there before, and what came too late would be lost.
 */
const answerTime = 10_000
const wholeProperty = 0x1fffffff
const append = 2

/** One of the places through which programs exchange data, such as the clipboard. */
export class Selection {
  readonly #desktop: Desktop
  readonly #name: string
  readonly #window: number
  readonly #listeners = new Set<(event: XEvent) => void>()
  #owned: ReadonlyMap<string, Buffer> | undefined
  /** Transfers share one property, so they take turns. */
  #turn: Promise<unknown> = Promise.resolve()

  constructor(desktop: Desktop, name: string) {
    this.#desktop = desktop
    this.#name = name
    const { x, root } = desktop
    this.#window = x.AllocID()
    desktop.watch(this.#window, (event) => this.#handle(event))
    x.CreateWindow(this.#window, root, -10, -10, 1, 1, 0, 0, 0, 0, {
      overrideRedirect: 1,
      eventMask: eventMask.PropertyChange,
    })
  }

  /** Offers data by their MIME types, or nothing. */
  async offer(data: ReadonlyMap<string, Buffer>): Promise<void> {
    const { x } = this.#desktop
    this.#owned = data.size > 0 ? data : undefined
    const selection = await this.#atom(this.#name)
    x.SetSelectionOwner(this.#owned ? this.#window : 0, selection)
    // The next answer proves that the window system knows.
    await asked<number>((answer) => x.GetSelectionOwner(selection, answer))
  }

  async types(): Promise<string[]> {
    if (this.#owned) return [...this.#owned.keys()]
    const targets = await this.#convert('TARGETS')
    const names = await Promise.all(
      Array.from({ length: (targets?.length ?? 0) >> 2 }, (_, at) =>
        asked<string>((answer) => this.#desktop.x.GetAtomName(targets?.readUInt32LE(at * 4) ?? 0, answer)),
      ),
    )
    const types = names.map((name) => (textTargets.includes(name) ? plainText : name))
    return [...new Set(types)].filter((name) => /^[\w.+-]+\/[\w.+-]+$/.test(name))
  }

  async read(type: string): Promise<Buffer | undefined> {
    if (this.#owned) return this.#owned.get(type)
    return this.#convert(type === plainText ? 'UTF8_STRING' : type)
  }

  #atom(name: string): Promise<number> {
    return asked<number>((answer) => this.#desktop.x.InternAtom(false, name, answer))
  }

  #convert(target: string): Promise<Buffer | undefined> {
    const result = this.#turn.then(() => this.#transfer(target))
    this.#turn = result.catch(() => undefined)
    return result
  }

  async #transfer(target: string): Promise<Buffer | undefined> {
    const { x } = this.#desktop
    const [selection, kind, property, incremental] = await Promise.all([
      this.#atom(this.#name),
      this.#atom(target),
      this.#atom('NORVANTA_TRANSFER'),
      this.#atom('INCR'),
    ])
    // An answer to the question before may come only now.
    const answered = this.#next((event) => event.name === 'SelectionNotify' && event.target === kind)
    x.ConvertSelection(this.#window, selection, kind, property)
    if (!(await answered)?.property) return undefined
    const take = () =>
      asked<{ type: number; data: Buffer }>((answer) =>
        x.GetProperty(1, this.#window, property, 0, 0, wholeProperty, answer),
      )
    // Large data come in pieces, each after the one before was taken; an empty one is the end.
    const isPiece = (event: XEvent) =>
      event.name === 'PropertyNotify' && event.atom === property && event.state === 0
    let more = this.#next(isPiece)
    const first = await take()
    if (first.type !== incremental) return first.data
    const pieces: Buffer[] = []
    while (await more) {
      more = this.#next(isPiece)
      const { data } = await take()
      if (data.length === 0) break
      pieces.push(data)
    }
    return Buffer.concat(pieces)
  }

  /** The next event of that kind; nothing when it doesn't come. */
  #next(matches: (event: XEvent) => boolean): Promise<XEvent | undefined> {
    return new Promise((resolve) => {
      const end = (event?: XEvent) => {
        clearTimeout(timer)
        this.#listeners.delete(listen)
        resolve(event)
      }
      const listen = (event: XEvent) => {
        if (matches(event)) end(event)
      }
      const timer = setTimeout(end, answerTime)
      this.#listeners.add(listen)
    })
  }

  #handle(event: XEvent): void {
    for (const listener of [...this.#listeners]) listener(event)
    if (event.name === 'SelectionClear') this.#owned = undefined
    else if (event.name === 'SelectionRequest') this.#answer(event).catch(() => undefined)
  }

  /** Another program wants what we offer. */
  async #answer({ time, requestor, selection, target, property }: XEvent): Promise<void> {
    const { x } = this.#desktop
    const name = await asked<string>((answer) => x.GetAtomName(target, answer))
    const given = property || target
    const isDone =
      name === 'TARGETS'
        ? await this.#giveTypes(requestor, given)
        : this.#give(requestor, given, target, name)
    x.SendEvent(requestor, 0, 0, {
      name: 'SelectionNotify',
      time,
      requestor,
      selection,
      target,
      property: isDone ? given : 0,
    })
  }

  async #giveTypes(requestor: number, property: number): Promise<boolean> {
    const types = [...(this.#owned?.keys() ?? [])]
    const names = types.flatMap((type) => (type === plainText ? textTargets : [type]))
    const atoms = await Promise.all(['TARGETS', ...names].map((name) => this.#atom(name)))
    this.#desktop.setNumbers(requestor, property, standardAtoms.ATOM, atoms)
    return true
  }

  #give(requestor: number, property: number, target: number, name: string): boolean {
    const data = this.#owned?.get(textTargets.includes(name) ? plainText : name)
    if (!data) return false
    this.#desktop.x.ChangeProperty(0, requestor, property, target, 8, data.subarray(0, pieceSize))
    for (let at = pieceSize; at < data.length; at += pieceSize)
      this.#desktop.x.ChangeProperty(
        append,
        requestor,
        property,
        target,
        8,
        data.subarray(at, at + pieceSize),
      )
    return true
  }
}

/**
 * Carries functions, promises and plain values between the preload script's world and the page's own.
 *
 * The worlds share a document but no objects. Events on a node that only these two scripts hold reach the
 * other world synchronously, and their detail arrives there as a structured clone. Everything that the page
 * could replace later is taken when this script runs, which is before any script of the page.
 */
const { apply } = Reflect
const { dispatchEvent, addEventListener } = EventTarget.prototype
const CustomEventOfStart = CustomEvent
const ErrorOfStart = Error

type World = 'page' | 'preload'
type AnyFunction = (...args: unknown[]) => unknown

type Packed =
  | { kind: 'value'; value: unknown }
  | { kind: 'function' | 'promise'; id: number }
  | { kind: 'error'; name: string; message: string; stack: string | undefined }
  | { kind: 'array'; items: Packed[] }
  | { kind: 'object'; entries: [string, Packed][] }

type Message =
  | { type: 'call'; id: number; args: Packed[] }
  | { type: 'return'; value: Packed }
  | { type: 'throw'; error: Packed }
  | { type: 'settle'; id: number; fulfilled: boolean; value: Packed }
  | { type: 'release'; id: number }
  | { type: 'expose'; key: string; api: Packed }

const isPlain = (value: object): boolean => {
  const tag = Object.prototype.toString.call(value)
  return tag === '[object Object]' || tag === '[object Array]'
}

/** True when the value holds a function, a promise or an error, which a plain clone would refuse or flatten. */
const needsPacking = (value: unknown, seen: Set<object>): boolean => {
  if (typeof value === 'function') return true
  if (typeof value !== 'object' || value === null) return false
  if (value instanceof Promise || value instanceof Error) return true
  if (seen.has(value) || !isPlain(value)) return false
  seen.add(value)
  return Object.values(value).some((item) => needsPacking(item, seen))
}

export class Crossing {
  readonly #wire: Node
  readonly #out: string
  readonly #functions = new Map<number, AnyFunction>()
  readonly #idOfFunction = new WeakMap<AnyFunction, number>()
  readonly #promises = new Map<number, { resolve(value: unknown): void; reject(error: unknown): void }>()
  readonly #released = new FinalizationRegistry<number>((id) => this.#send({ type: 'release', id }))
  #nextId = 1
  #answer: Message | undefined

  constructor(wire: Node, world: World, onExpose?: (key: string, api: unknown) => void) {
    this.#wire = wire
    this.#out = world === 'page' ? 'preload' : 'page'
    apply(addEventListener, wire, [
      world,
      (event: Event) => this.#handle((event as CustomEvent<Message>).detail, onExpose),
    ])
  }

  /** Puts a value into the page's world as a property of its window. */
  expose(key: string, api: unknown): void {
    const answer = this.#ask({ type: 'expose', key, api: this.#pack(api) })
    if (answer?.type === 'throw') throw this.#unpack(answer.error)
  }

  #send(message: Message): void {
    apply(dispatchEvent, this.#wire, [new CustomEventOfStart(this.#out, { detail: message })])
  }

  /** The other world answers while the event is dispatched; calls inside calls have ended before that. */
  #ask(message: Message): Message | undefined {
    this.#answer = undefined
    this.#send(message)
    const answer = this.#answer
    this.#answer = undefined
    return answer
  }

  #handle(message: Message, onExpose?: (key: string, api: unknown) => void): void {
    switch (message.type) {
      case 'return':
      case 'throw':
        this.#answer = message
        break
      case 'expose':
        this.#reply(() => onExpose?.(message.key, this.#unpack(message.api)))
        break
      case 'call':
        this.#reply(() => {
          const target = this.#functions.get(message.id)
          if (!target) throw new ErrorOfStart('The function no longer exists')
          return apply(
            target,
            undefined,
            message.args.map((item) => this.#unpack(item)),
          )
        })
        break
      case 'settle': {
        const waiter = this.#promises.get(message.id)
        this.#promises.delete(message.id)
        const value = this.#unpack(message.value)
        if (message.fulfilled) waiter?.resolve(value)
        else waiter?.reject(value)
        break
      }
      case 'release':
        this.#functions.delete(message.id)
        break
    }
  }

  #reply(run: () => unknown): void {
    let answer: Message
    try {
      answer = { type: 'return', value: this.#pack(run()) }
    } catch (error) {
      answer = { type: 'throw', error: this.#pack(error) }
    }
    this.#send(answer)
  }

  #pack(value: unknown): Packed {
    if (typeof value === 'function') return { kind: 'function', id: this.#keep(value as AnyFunction) }
    if (value instanceof Promise) return { kind: 'promise', id: this.#follow(value) }
    if (value instanceof Error)
      return { kind: 'error', name: value.name, message: value.message, stack: value.stack }
    if (!needsPacking(value, new Set())) {
      try {
        return { kind: 'value', value: structuredClone(value) }
      } catch {
        throw new ErrorOfStart('An object could not be cloned.')
      }
    }
    if (Array.isArray(value)) return { kind: 'array', items: value.map((item) => this.#pack(item)) }
    return {
      kind: 'object',
      entries: Object.entries(value as object).map(([key, item]) => [key, this.#pack(item)]),
    }
  }

  #keep(target: AnyFunction): number {
    const known = this.#idOfFunction.get(target)
    if (known !== undefined && this.#functions.has(known)) return known
    const id = this.#nextId++
    this.#functions.set(id, target)
    this.#idOfFunction.set(target, id)
    return id
  }

  #follow(promise: Promise<unknown>): number {
    const id = this.#nextId++
    const settle = (fulfilled: boolean, value: unknown) => {
      let message: Message
      try {
        message = { type: 'settle', id, fulfilled, value: this.#pack(value) }
      } catch (error) {
        message = { type: 'settle', id, fulfilled: false, value: this.#pack(error) }
      }
      this.#send(message)
    }
    promise.then(
      (value) => settle(true, value),
      (error) => settle(false, error),
    )
    return id
  }

  #unpack(packed: Packed): unknown {
    switch (packed.kind) {
      case 'value':
        return packed.value
      case 'error': {
        const error = new ErrorOfStart(packed.message)
        error.name = packed.name
        if (packed.stack) error.stack = packed.stack
        return error
      }
      case 'array':
        return packed.items.map((item) => this.#unpack(item))
      case 'object': {
        const target = {}
        for (const [key, item] of packed.entries)
          Object.defineProperty(target, key, {
            value: this.#unpack(item),
            enumerable: true,
            writable: true,
            configurable: true,
          })
        return target
      }
      case 'promise':
        return new Promise((resolve, reject) => this.#promises.set(packed.id, { resolve, reject }))
      case 'function':
        return this.#proxyOf(packed.id)
    }
  }

  #proxyOf(id: number): AnyFunction {
    const proxy = (...args: unknown[]): unknown => {
      const answer = this.#ask({ type: 'call', id, args: args.map((item) => this.#pack(item)) })
      if (answer?.type === 'return') return this.#unpack(answer.value)
      if (answer?.type === 'throw') throw this.#unpack(answer.error)
      return undefined
    }
    this.#released.register(proxy, id)
    return proxy
  }
}

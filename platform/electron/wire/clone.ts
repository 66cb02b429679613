/**
 * Values as text, with all that a structured clone keeps: undefined, NaN, -0, BigInt, Date, RegExp, Map,
 * Set, binary data, errors, shared references and cycles. Used on both sides of the browser's pipe.
 *
 * The text is a JSON list. Its first item is the value; the others are the objects that it refers to.
 * A slot holds a JSON primitive as it is, `[n]` for object n, and `[kind, text]` for the rest.
 */
type Slot = string | number | boolean | null | [number] | [string] | [string, string]
type Entry =
  | { t: 'object'; k: string[]; v: Slot[] }
  | { t: 'array'; n: number; k: string[]; v: Slot[] }
  | { t: 'map' | 'set'; v: Slot[] }
  | { t: 'date'; v: number | null }
  | { t: 'regexp'; v: string; f: string }
  | { t: 'boxed'; v: Slot }
  | { t: 'error'; name: string; message: string; stack: string | null; cause: Slot | null }
  | { t: 'bytes'; kind: string; v: string }

export const cloneFailure = 'An object could not be cloned.'

const binaryKinds = {
  Int8Array,
  Uint8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
  BigInt64Array,
  BigUint64Array,
  DataView,
}
const errorKinds = { Error, EvalError, RangeError, ReferenceError, SyntaxError, TypeError, URIError }

const chunk = 0x8000
const toBase64 = (bytes: Uint8Array): string => {
  let text = ''
  for (let at = 0; at < bytes.length; at += chunk)
    text += String.fromCharCode(...bytes.subarray(at, at + chunk))
  return btoa(text)
}
const fromBase64 = (text: string): Uint8Array<ArrayBuffer> => {
  const raw = atob(text)
  const bytes = new Uint8Array(raw.length)
  for (let at = 0; at < raw.length; at++) bytes[at] = raw.charCodeAt(at)
  return bytes
}

/** The engine's own clone decides what can travel and drops prototypes, getters and methods' owners. */
const cloned = (value: unknown): unknown => {
  if (
    value === null ||
    (typeof value !== 'object' && typeof value !== 'function' && typeof value !== 'symbol')
  )
    return value
  try {
    return structuredClone(value)
  } catch {
    throw new Error(cloneFailure)
  }
}

export const encode = (value: unknown): string => {
  const entries: Entry[] = []
  const known = new Map<object, number>()

  const slotOf = (item: unknown): Slot => {
    switch (typeof item) {
      case 'string':
      case 'boolean':
        return item
      case 'undefined':
        return ['undefined']
      case 'number':
        return Number.isFinite(item) && !Object.is(item, -0)
          ? item
          : ['number', Object.is(item, -0) ? '-0' : `${item}`]
      case 'bigint':
        return ['bigint', `${item}`]
      case 'object': {
        if (item === null) return null
        const at = known.get(item)
        return [at ?? add(item)]
      }
      default:
        throw new Error(cloneFailure)
    }
  }

  const add = (item: object): number => {
    const at = entries.length
    known.set(item, at)
    entries.push({ t: 'set', v: [] })
    entries[at] = entryOf(item)
    return at
  }

  const entryOf = (item: object): Entry => {
    if (Array.isArray(item)) {
      const keys = Object.keys(item)
      const whole = keys.length === item.length
      return {
        t: 'array',
        n: item.length,
        k: whole ? [] : keys,
        v: (whole ? item : Object.values(item)).map(slotOf),
      }
    }
    if (item instanceof Date) return { t: 'date', v: Number.isNaN(item.getTime()) ? null : item.getTime() }
    if (item instanceof RegExp) return { t: 'regexp', v: item.source, f: item.flags }
    if (item instanceof Map) return { t: 'map', v: [...item].flat(1).map(slotOf) }
    if (item instanceof Set) return { t: 'set', v: [...item].map(slotOf) }
    if (item instanceof ArrayBuffer)
      return { t: 'bytes', kind: 'ArrayBuffer', v: toBase64(new Uint8Array(item)) }
    if (ArrayBuffer.isView(item)) {
      const kind = Object.keys(binaryKinds).find(
        (name) => Object.prototype.toString.call(item) === `[object ${name}]`,
      )
      if (!kind) throw new Error(cloneFailure)
      return { t: 'bytes', kind, v: toBase64(new Uint8Array(item.buffer, item.byteOffset, item.byteLength)) }
    }
    if (item instanceof Error)
      return {
        t: 'error',
        name: item.name,
        message: item.message,
        stack: item.stack ?? null,
        cause: Object.hasOwn(item, 'cause') ? slotOf(item.cause) : null,
      }
    if (item instanceof Number || item instanceof String || item instanceof Boolean)
      return { t: 'boxed', v: slotOf(item.valueOf()) }
    if (Object.prototype.toString.call(item) !== '[object Object]') throw new Error(cloneFailure)
    return { t: 'object', k: Object.keys(item), v: Object.values(item).map(slotOf) }
  }

  const first = slotOf(cloned(value))
  return JSON.stringify([first, ...entries])
}

export const decode = (text: string): unknown => {
  const [first, ...entries] = JSON.parse(text) as [Slot, ...Entry[]]
  const built = new Map<number, unknown>()

  const valueAt = (slot: Slot | undefined): unknown => {
    if (!Array.isArray(slot)) return slot
    const [kind, detail] = slot
    if (typeof kind === 'number') return built.has(kind) ? built.get(kind) : build(kind)
    if (kind === 'number') return Number(detail)
    if (kind === 'bigint') return BigInt(detail ?? 0)
    return undefined
  }

  const keep = <T>(at: number, value: T): T => {
    built.set(at, value)
    return value
  }

  const fill = (target: object, keys: readonly string[], slots: readonly Slot[]) => {
    for (const [at, key] of keys.entries())
      Object.defineProperty(target, key, {
        value: valueAt(slots[at]),
        writable: true,
        enumerable: true,
        configurable: true,
      })
  }

  const build = (at: number): unknown => {
    const entry = entries[at]
    if (!entry) throw new Error('The text refers to a value that it does not hold')
    switch (entry.t) {
      case 'object': {
        const target = keep(at, {})
        fill(target, entry.k, entry.v)
        return target
      }
      case 'array': {
        const target: unknown[] = keep(at, new Array(entry.n))
        if (entry.k.length > 0) fill(target, entry.k, entry.v)
        else for (const [index, slot] of entry.v.entries()) target[index] = valueAt(slot)
        return target
      }
      case 'map': {
        const target = keep(at, new Map<unknown, unknown>())
        for (let index = 0; index < entry.v.length; index += 2)
          target.set(valueAt(entry.v[index]), valueAt(entry.v[index + 1]))
        return target
      }
      case 'set': {
        const target = keep(at, new Set<unknown>())
        for (const slot of entry.v) target.add(valueAt(slot))
        return target
      }
      case 'date':
        return keep(at, new Date(entry.v ?? Number.NaN))
      case 'regexp':
        return keep(at, new RegExp(entry.v, entry.f))
      case 'boxed':
        return keep(at, Object(valueAt(entry.v)))
      case 'error': {
        const kind = errorKinds[entry.name as keyof typeof errorKinds] ?? Error
        const target = keep(at, new kind(entry.message))
        target.stack = entry.stack ?? undefined
        if (entry.cause !== null)
          Object.defineProperty(target, 'cause', {
            value: valueAt(entry.cause),
            writable: true,
            configurable: true,
          })
        return target
      }
      case 'bytes': {
        const { buffer } = fromBase64(entry.v)
        const kind = binaryKinds[entry.kind as keyof typeof binaryKinds] as
          | (new (
              buffer: ArrayBuffer,
            ) => ArrayBufferView)
          | undefined
        return keep(at, kind ? new kind(buffer) : buffer)
      }
    }
  }

  return valueAt(first)
}

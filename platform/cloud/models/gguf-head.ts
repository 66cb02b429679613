import { open } from 'node:fs/promises'

/** What a model file tells of itself, by name. Its longer lists, such as the vocabulary, are left out. */
export type ModelHead = ReadonlyMap<string, string | number | readonly number[]>

const MAGIC = 0x46554747
/** The vocabulary of large models takes some 10 MB, and it stands before other facts. */
const MAX_HEAD_BYTES = 64 * 1024 * 1024
const LONGEST_LIST = 1024
const TYPE_STRING = 8
const TYPE_LIST = 9

/** Numbers by the code of their type. Signs don't matter: nothing that is read here is below zero. */
const numbers: Readonly<
  Record<number, readonly [size: number, read: (bytes: Buffer, at: number) => number]>
> = {
  0: [1, (bytes, at) => bytes.readUInt8(at)],
  1: [1, (bytes, at) => bytes.readUInt8(at)],
  2: [2, (bytes, at) => bytes.readUInt16LE(at)],
  3: [2, (bytes, at) => bytes.readUInt16LE(at)],
  4: [4, (bytes, at) => bytes.readUInt32LE(at)],
  5: [4, (bytes, at) => bytes.readUInt32LE(at)],
  6: [4, (bytes, at) => bytes.readFloatLE(at)],
  7: [1, (bytes, at) => bytes.readUInt8(at)],
  10: [8, (bytes, at) => Number(bytes.readBigUInt64LE(at))],
  11: [8, (bytes, at) => Number(bytes.readBigUInt64LE(at))],
  12: [8, (bytes, at) => bytes.readDoubleLE(at)],
}

/** Null for a file that is no model, or whose head is cut off. */
export const readModelHead = async (path: string): Promise<ModelHead | null> => {
  const file = await open(path)
  try {
    const { size } = await file.stat()
    const bytes = Buffer.alloc(Math.min(size, MAX_HEAD_BYTES))
    await file.read(bytes, 0, bytes.length, 0)
    return bytes.readUInt32LE(0) === MAGIC ? headIn(bytes) : null
  } catch (error) {
    if (error instanceof RangeError) return null
    throw error
  } finally {
    await file.close()
  }
}

const headIn = (bytes: Buffer): ModelHead => {
  // Behind the mark, the version and the number of tensors.
  let at = 16
  const number = (type: number): number => {
    const [size, read] = numbers[type] ?? [
      0,
      () => {
        throw new RangeError('Unknown type')
      },
    ]
    at += size
    return read(bytes, at - size)
  }
  const count = () => number(10)
  /** Gives where the text begins. */
  const skipText = (): number => {
    const length = count()
    at += length
    if (at > bytes.length) throw new RangeError('The text is cut off')
    return at - length
  }
  const text = (): string => {
    const start = skipText()
    return bytes.toString('utf8', start, at)
  }
  const list = (): number[] => {
    const type = number(4)
    const length = count()
    const values: number[] = []
    for (let left = length; left > 0; left--) {
      if (type === TYPE_STRING) skipText()
      else if (type === TYPE_LIST) list()
      else values.push(number(type))
    }
    return values.length > LONGEST_LIST ? [] : values
  }
  const head = new Map<string, string | number | readonly number[]>()
  for (let left = count(); left > 0; left--) {
    const name = text()
    const type = number(4)
    head.set(name, type === TYPE_STRING ? text() : type === TYPE_LIST ? list() : number(type))
  }
  return head
}

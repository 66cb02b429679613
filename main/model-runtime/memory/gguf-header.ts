import { type FileHandle, open } from 'node:fs/promises'

/** Reads from the head of a model's file what the server doesn't tell before it has loaded gigabytes. */

const MAGIC = 0x46554747
const CHUNK = 1024 ** 2

const UINT32 = 4
const INT32 = 5
const STRING = 8
const ARRAY = 9
/** Bytes of each type of value that always has the same length. */
const valueSizes: Readonly<Record<number, number>> = {
  0: 1,
  1: 1,
  2: 2,
  3: 2,
  [UINT32]: 4,
  [INT32]: 4,
  6: 4,
  7: 1,
  10: 8,
  11: 8,
  12: 8,
}

/** How tensors are stored: so many numbers in so many bytes. */
const tensorBlocks: Readonly<Record<number, readonly [numbers: number, bytes: number]>> = {
  0: [1, 4],
  1: [1, 2],
  2: [32, 18],
  3: [32, 20],
  6: [32, 22],
  7: [32, 24],
  8: [32, 34],
  9: [32, 36],
  10: [256, 84],
  11: [256, 110],
  12: [256, 144],
  13: [256, 176],
  14: [256, 210],
  15: [256, 292],
  16: [256, 66],
  17: [256, 74],
  18: [256, 98],
  19: [256, 50],
  20: [32, 18],
  21: [256, 110],
  22: [256, 82],
  23: [256, 136],
  24: [1, 1],
  25: [1, 2],
  26: [1, 4],
  27: [1, 8],
  28: [1, 8],
  29: [256, 56],
  30: [1, 2],
  34: [256, 54],
  35: [256, 66],
  39: [32, 17],
}

class GgufReader {
  readonly #file: FileHandle
  #buffer = Buffer.alloc(0)
  /** In the buffer. */
  #at = 0
  /** Where the file goes on behind the buffer. */
  #next = 0

  constructor(file: FileHandle) {
    this.#file = file
  }

  async uint32(): Promise<number> {
    return (await this.#take(4)).readUInt32LE()
  }

  async uint64(): Promise<number> {
    return Number((await this.#take(8)).readBigUInt64LE())
  }

  async string(): Promise<string> {
    const length = await this.uint64()
    // A damaged file may name any length.
    if (length > CHUNK) {
      await this.skip(length)
      return ''
    }
    return (await this.#take(length)).toString()
  }

  async skip(length: number): Promise<void> {
    for (let left = length; left > 0; left -= CHUNK) await this.#take(Math.min(left, CHUNK))
  }

  async skipValue(type: number): Promise<void> {
    const size = valueSizes[type]
    if (size !== undefined) return this.skip(size)
    if (type === STRING) return this.skip(await this.uint64())
    if (type !== ARRAY) throw new Error(`Unknown GGUF metadata type ${type}`)
    const elementType = await this.uint32()
    const count = await this.uint64()
    const elementSize = valueSizes[elementType]
    if (elementSize !== undefined) return this.skip(count * elementSize)
    if (elementType === STRING) return this.#skipStrings(count)
    for (let left = count; left > 0; left--) await this.skipValue(elementType)
  }

  /** Vocabularies hold hundreds of thousands: only what isn't in the buffer yet is waited for. */
  async #skipStrings(count: number): Promise<void> {
    for (let left = count; left > 0; left--) {
      if (this.#buffer.length - this.#at < 8) await this.#fill(8)
      const length = Number(this.#buffer.readBigUInt64LE(this.#at))
      this.#at += 8
      if (length <= this.#buffer.length - this.#at) this.#at += length
      else await this.skip(length)
    }
  }

  async #take(length: number): Promise<Buffer> {
    if (this.#buffer.length - this.#at < length) await this.#fill(length)
    this.#at += length
    return this.#buffer.subarray(this.#at - length, this.#at)
  }

  async #fill(length: number): Promise<void> {
    const chunk = Buffer.alloc(Math.max(CHUNK, length))
    const { bytesRead } = await this.#file.read(chunk, 0, chunk.length, this.#next)
    this.#next += bytesRead
    this.#buffer = Buffer.concat([this.#buffer.subarray(this.#at), chunk.subarray(0, bytesRead)])
    this.#at = 0
    if (this.#buffer.length < length) throw new Error('Unexpected end of GGUF file')
  }
}

interface Header {
  readonly reader: GgufReader
  readonly tensorCount: number
  readonly metadataCount: number
}

const readHeader = async <Result>(
  path: string,
  read: (header: Header) => Promise<Result>,
): Promise<Result> => {
  const file = await open(path, 'r')
  try {
    const reader = new GgufReader(file)
    if ((await reader.uint32()) !== MAGIC) throw new Error('Not a GGUF file')
    const version = await reader.uint32()
    if (version < 2) throw new Error(`Unsupported GGUF version ${version}`)
    const tensorCount = await reader.uint64()
    const metadataCount = await reader.uint64()
    return await read({ reader, tensorCount, metadataCount })
  } finally {
    await file.close()
  }
}

/** How far back most of the model's layers look, in tokens; 0 when all of them see everything. */
export const readGgufSlidingWindow = (modelPath: string): Promise<number> =>
  readHeader(modelPath, async ({ reader, metadataCount }) => {
    for (let left = metadataCount; left > 0; left--) {
      const key = await reader.string()
      const type = await reader.uint32()
      if (key.endsWith('.attention.sliding_window') && (type === UINT32 || type === INT32))
        return reader.uint32()
      await reader.skipValue(type)
    }
    return 0
  })

/** The bytes of those of the tensors that the file has. */
export const readGgufTensorSizes = (
  modelPath: string,
  names: readonly string[],
): Promise<ReadonlyMap<string, number>> =>
  readHeader(modelPath, async ({ reader, tensorCount, metadataCount }) => {
    for (let left = metadataCount; left > 0; left--) {
      await reader.skip(await reader.uint64())
      await reader.skipValue(await reader.uint32())
    }
    const wanted = new Set(names)
    const sizes = new Map<string, number>()
    for (let left = tensorCount; left > 0 && wanted.size > 0; left--) {
      const name = await reader.string()
      let numbers = 1
      for (let dimensions = await reader.uint32(); dimensions > 0; dimensions--)
        numbers *= await reader.uint64()
      const block = tensorBlocks[await reader.uint32()]
      await reader.uint64()
      if (wanted.delete(name) && block) sizes.set(name, (numbers / block[0]) * block[1])
    }
    return sizes
  })

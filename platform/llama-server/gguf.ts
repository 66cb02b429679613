/** The head of a model file, as far as practice models need it: texts and numbers by name. */

const MAGIC = 0x46554747
const VERSION = 3
const TYPE_UINT32 = 4
const TYPE_STRING = 8

export type Metadata = Readonly<Record<string, string | number>>

const uint32 = (value: number): Buffer => {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32LE(value)
  return bytes
}

const uint64 = (value: number): Buffer => {
  const bytes = Buffer.alloc(8)
  bytes.writeBigUInt64LE(BigInt(value))
  return bytes
}

const string = (text: string): Buffer => {
  const bytes = Buffer.from(text)
  return Buffer.concat([uint64(bytes.length), bytes])
}

/** A model file without tensors. */
export const writeMetadata = (metadata: Metadata): Uint8Array =>
  Buffer.concat([
    uint32(MAGIC),
    uint32(VERSION),
    uint64(0),
    uint64(Object.keys(metadata).length),
    ...Object.entries(metadata).flatMap(([name, value]) =>
      typeof value === 'string'
        ? [string(name), uint32(TYPE_STRING), string(value)]
        : [string(name), uint32(TYPE_UINT32), uint32(value)],
    ),
  ])

/** Reads what `writeMetadata` wrote; null for any other file. */
export const readMetadata = (file: Buffer): Metadata | null => {
  if (file.length < 24 || file.readUInt32LE(0) !== MAGIC) return null
  let at = 16
  const next = (length: number): Buffer => {
    at += length
    return file.subarray(at - length, at)
  }
  const count = () => Number(next(8).readBigUInt64LE())
  const text = () => next(count()).toString()
  const metadata: Record<string, string | number> = {}
  for (let left = count(); left > 0; left--) {
    const name = text()
    const type = next(4).readUInt32LE()
    if (type === TYPE_STRING) metadata[name] = text()
    else if (type === TYPE_UINT32) metadata[name] = next(4).readUInt32LE()
    else return null
  }
  return metadata
}

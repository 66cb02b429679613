import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { readFile, rename } from 'node:fs/promises'
import { type Logger, patiently, writeFileAtomic } from '#main/node'
import { jsonPieces, parseInPieces, Turns } from './json-pieces.ts'

/** The fields beside the encrypted text `ct`, which comes last. All but `v` and the names is Base64. */
interface Head {
  readonly v: number
  readonly alg: 'aes-256-gcm'
  readonly kdf: 'hkdf-sha256'
  readonly salt: string
  readonly iv: string
  readonly tag: string
}

/** Derives the key of one file from its salt. */
type ContentKey = (salt: Buffer) => Uint8Array

const ALGORITHM = 'aes-256-gcm'
const SALT_BYTES = 16
const IV_BYTES = 12
/** Node would accept a tag cut down to four bytes, which can be guessed. */
const TAG_BYTES = 16
const PIECE_CHARACTERS = 64 * 1024
const TEXT_START = ',"ct":"'
const TEXT_END = '"}'

const bytesOf = (base64: string) => Buffer.from(base64, 'base64')

/**
 * Encrypts a value into a file. Megabytes take their time, and meanwhile the process goes on with everything else;
 * the value must not change until then.
 */
export const writeDataFile = (path: string, version: number, value: unknown, keyOf: ContentKey) =>
  writeFileAtomic(path, async (file) => {
    const salt = randomBytes(SALT_BYTES)
    const iv = randomBytes(IV_BYTES)
    const cipher = createCipheriv(ALGORITHM, keyOf(salt), iv)
    const headWith = (tag: Buffer) => {
      const head: Head = {
        v: version,
        alg: ALGORITHM,
        kdf: 'hkdf-sha256',
        salt: salt.toString('base64'),
        iv: iv.toString('base64'),
        tag: tag.toString('base64'),
      }
      return JSON.stringify(head).slice(0, -1) + TEXT_START
    }
    // The tag is known only at the end, and takes its place then.
    await file.writeFile(headWith(Buffer.alloc(TAG_BYTES)))
    let text = ''
    for (const piece of jsonPieces(value)) {
      text += piece
      if (text.length < PIECE_CHARACTERS) continue
      await file.writeFile(cipher.update(text, 'utf8', 'base64'))
      text = ''
    }
    await file.writeFile(cipher.update(text, 'utf8', 'base64') + cipher.final('base64') + TEXT_END)
    await file.write(headWith(cipher.getAuthTag()), 0)
  })

/** Decrypts what `writeDataFile` wrote, piece by piece too. What was changed or belongs to another key is refused. */
export const openDataFile = async (file: Buffer, keyOf: ContentKey): Promise<unknown> => {
  const { head, ct } = partsOf(file)
  const decipher = createDecipheriv(ALGORITHM, keyOf(bytesOf(head.salt)), bytesOf(head.iv), {
    authTagLength: TAG_BYTES,
  }).setAuthTag(bytesOf(head.tag))
  const turns = new Turns()
  const pieces: Buffer[] = []
  for (let start = 0; start < ct.length; start += PIECE_CHARACTERS) {
    pieces.push(decipher.update(ct.toString('latin1', start, start + PIECE_CHARACTERS), 'base64'))
    await turns.give()
  }
  pieces.push(decipher.final())
  return parseInPieces(Buffer.concat(pieces))
}

/** Null when there is no such file. */
export const readIfThere = (path: string): Promise<Buffer | null> =>
  patiently(() => readFile(path)).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return null
    throw error
  })

/** Makes way for new data, and keeps what can't be read in case that somebody can mend it. */
export const setAside = async (path: string, problem: unknown, logger: Logger): Promise<void> => {
  const asidePath = `${path}.unreadable-${Date.now()}`
  logger.error(`Unreadable data, set aside at ${asidePath}:`, problem)
  await rename(path, asidePath).catch(() => {})
}

/** Parses the head alone: the text is most of the file, and one long piece. */
const partsOf = (file: Buffer): { head: Head; ct: Buffer } => {
  const start = file.indexOf(TEXT_START)
  const textStart = start + TEXT_START.length
  const end = file.length - TEXT_END.length
  // The text is the last field only when we wrote it.
  if (start !== -1 && file.indexOf('"', textStart) === end)
    return { head: JSON.parse(`${file.toString('utf8', 0, start)}}`), ct: file.subarray(textStart, end) }
  const { ct, ...head }: Head & { ct: string } = JSON.parse(file.toString())
  return { head, ct: Buffer.from(ct) }
}

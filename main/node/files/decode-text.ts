const startsWith = (bytes: Uint8Array, ...mark: readonly number[]): boolean =>
  mark.every((byte, index) => bytes[index] === byte)

const decoded = (
  bytes: Uint8Array,
  encoding: string,
  options?: { fatal?: boolean; ignoreBOM?: boolean },
): string | null => {
  try {
    return new TextDecoder(encoding, options).decode(bytes)
  } catch {
    return null
  }
}

/** The characters 128 to 159 of Windows, such as the sign of the euro. */
const ofWindows = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'

/** Some versions of Node leave those characters out of this encoding. */
const decodedAsOnWindows = (bytes: Uint8Array): string | null =>
  decoded(bytes, 'windows-1252')?.replace(
    /[\x80-\x9f]/g,
    (character) => ofWindows[character.charCodeAt(0) - 128] ?? character,
  ) ?? null

/** Enough to tell the language, in bytes. */
const LOOKED_AT = 100_000

/**
 * Spreadsheets in Japan, China and Russia write their files in an encoding of their own. These are several of its common
 * characters side by side, in East Asia of two bytes each. An "é" with the letter behind it would be a rare one.
 */
const commonElsewhere = {
  shift_jis: /(?:[\x81-\x98][\x40-\x7e\x80-\xfc]){2,}/g,
  gb18030: /(?:[\xa1-\xf7][\xa1-\xfe]){2,}/g,
  'windows-1251': /[\xc0-\xff]{4,}/g,
} as const
/** A damaged file has few characters that can't be read; in the wrong encoding, each second word ends with one. */
const MOST_UNREADABLE = 0.05

const encodingOfElsewhere = (bytes: Uint8Array): string | undefined => {
  const looked = bytes.subarray(0, LOOKED_AT)
  const start = Buffer.from(looked).toString('latin1')
  const countOf = (text: string) => text.replace(/\p{ASCII}/gu, '').length
  const isReadable = (encoding: string) => {
    const text = decoded(looked, encoding) ?? ''
    return text.split('\ufffd').length - 1 <= MOST_UNREADABLE * countOf(text)
  }
  return Object.entries(commonElsewhere).find(
    ([encoding, common]) =>
      countOf(start.match(common)?.join('') ?? '') > countOf(start) / 2 && isReadable(encoding),
  )?.[0]
}

/** The text of a file in whichever way it is written; null for what is no text. */
export const decodeText = (bytes: Uint8Array): string | null => {
  if (startsWith(bytes, 0xff, 0xfe)) return decoded(bytes, 'utf-16le')
  if (startsWith(bytes, 0xfe, 0xff)) return decoded(bytes, 'utf-16be')
  if (bytes.includes(0)) return null
  const text = decoded(bytes, 'utf-8', { fatal: true })
  if (text !== null) return text
  const encoding = encodingOfElsewhere(bytes)
  return encoding ? decoded(bytes, encoding) : decodedAsOnWindows(bytes)
}

/** Only what comes out the same when it is written again, with the mark that some files begin with. */
export const decodeForEditing = (bytes: Uint8Array): string | null =>
  bytes.includes(0) ? null : decoded(bytes, 'utf-8', { fatal: true, ignoreBOM: true })

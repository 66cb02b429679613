import { type Unzipped, unzipSync, type Zippable, zipSync } from 'fflate'

const MIB = 1024 * 1024
/** A small file can unpack to more than a computer has memory for. */
const MAX_UNPACKED_BYTES = 200 * MIB
const MAX_FILES = 20_000
/** What is compressed already only takes time. */
const compressed = /\.(?:png|jpe?g|gif|webp|mp[34]|m4[av]|zip|wmf|emf)$/i

/** Throws a text for the model when a packed file is none, or holds more than can be worked with. */
export const checkUnpackedSize = (packed: Uint8Array): void => {
  let [bytes, files] = [0, 0]
  try {
    unzipSync(packed, {
      filter: ({ originalSize }) => {
        bytes += originalSize
        files++
        return false
      },
    })
  } catch {
    throw new Error(
      'This file can’t be opened. It may be damaged, protected with a password, or of an old format: saving it anew in a current format helps then.',
    )
  }
  if (bytes > MAX_UNPACKED_BYTES || files > MAX_FILES)
    throw new Error(
      `This file unpacks to ${Math.round(bytes / MIB)} MB in ${files} parts, which is more than can be opened.`,
    )
}

/** All files of a package by their names in it. None gets larger than it says of itself. */
export const unpackFiles = (packed: Uint8Array): Unzipped => {
  checkUnpackedSize(packed)
  return unzipSync(packed)
}

export const packFiles = (files: Readonly<Record<string, Uint8Array>>): Uint8Array =>
  zipSync(
    Object.fromEntries(
      Object.entries(files).map(([name, bytes]): [string, Zippable[string]] => [
        name,
        [bytes, { level: compressed.test(name) ? 0 : 6 }],
      ]),
    ),
  )

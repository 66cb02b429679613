import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { createLogger } from '#main/node'
import {
  fileExtension,
  type ImageFormat,
  imageFormatFor,
  MAX_IMAGE_INPUT_BYTES,
  MAX_IMAGE_INPUT_EDGE_PX,
  supportedImageFormatLabels,
} from '#shared/files'
import { messageOf } from '#shared/lib'
import type { LoadedPicture } from '../protocol.ts'

const logger = createLogger('[imageInputs]:')

const MIB = 1024 * 1024
/** Models take these as they are, and the codec can't read them. */
const unreadFormats = ['BMP', 'TGA', 'PNM', 'PPM', 'PGM']

type Codec = typeof import('sharp').default

let codec: Promise<Codec | null> | undefined

const loadCodec = (): Promise<Codec | null> => {
  codec ??= import('sharp').then(
    (module) => module.default,
    (error: unknown) => {
      logger.warn('Image codec unavailable — only directly-decodable formats can be sent:', error)
      return null
    },
  )
  return codec
}

const formatOf = (path: string): ImageFormat => {
  const format = imageFormatFor(path)
  if (format) return format
  const extension = fileExtension(path)
  const kind = extension ? ` a .${extension} file, which is` : ''
  throw new Error(
    `"${basename(path)}" is${kind} not an image format that can be read on-device. Supported image formats are: ${supportedImageFormatLabels.join(', ')}.`,
  )
}

const readPicture = async (path: string): Promise<Buffer> => {
  const { size } = await stat(path).catch((error: unknown) => {
    throw new Error(`Could not open "${path}": ${messageOf(error)}`)
  })
  if (size > MAX_IMAGE_INPUT_BYTES)
    throw new Error(
      `"${basename(path)}" is ${(size / MIB).toFixed(1)} MB, which is larger than the ${Math.round(MAX_IMAGE_INPUT_BYTES / MIB)} MB limit for images. Save a smaller copy and try again.`,
    )
  return readFile(path).catch((error: unknown) => {
    throw new Error(`Could not read "${path}": ${messageOf(error)}`)
  })
}

/** The first frame as the model gets it, or null when it can have the file as it is. */
const makeAnew = async (sharp: Codec, bytes: Buffer, { handling }: ImageFormat) => {
  const { autoOrient, orientation = 1 } = await sharp(bytes).metadata()
  const { width, height } = autoOrient
  // Models don't turn a photo whose camera was held upright.
  if (handling === 'direct' && orientation === 1 && Math.max(width, height) <= MAX_IMAGE_INPUT_EDGE_PX)
    return { width, height, png: null }
  const { data: png, info } = await sharp(bytes)
    .autoOrient()
    .resize({
      width: MAX_IMAGE_INPUT_EDGE_PX,
      height: MAX_IMAGE_INPUT_EDGE_PX,
      fit: 'inside',
      withoutEnlargement: true,
    })
    .png()
    .toBuffer({ resolveWithObject: true })
  return { width: info.width, height: info.height, png }
}

/** A picture as a message to a model carries it: no larger than it has to be. Fails with a text for people. */
export const loadPicture = async (path: string): Promise<LoadedPicture> => {
  const format = formatOf(path)
  const { handling, label, mimeType } = format
  const bytes = await readPicture(path)
  const sharp = unreadFormats.includes(label) ? null : await loadCodec()
  if (!sharp && handling === 'convert')
    throw new Error(
      `"${basename(path)}" is a ${label} image, which this device cannot convert for the model. Save it as a PNG or JPEG and try again.`,
    )
  if (!sharp) return { url: `data:${mimeType};base64,${bytes.toString('base64')}` }
  try {
    const { png, width, height } = await makeAnew(sharp, bytes, format)
    const url = `data:${png ? 'image/png' : mimeType};base64,${(png ?? bytes).toString('base64')}`
    return { url, width, height }
  } catch (error) {
    throw new Error(
      `"${basename(path)}" could not be decoded as a ${label} image (${messageOf(error)}). Save it as a PNG or JPEG and try again.`,
    )
  }
}

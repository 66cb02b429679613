import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import {
  fileExtension,
  imageFormatFor,
  MAX_IMAGE_INPUT_BYTES,
  supportedImageFormatLabels,
} from '#shared/files'
import { type ImageContentBlock, imageBlock } from '#shared/text-tasks'

const MIB = 1024 * 1024

const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/** A picture as a message to the model carries it. Fails with a text for people. */
export const loadImage = async (path: string): Promise<ImageContentBlock> => {
  const name = basename(path)
  const format = imageFormatFor(path)
  if (!format) {
    const extension = fileExtension(path)
    const kind = extension ? ` a .${extension} file, which is` : ''
    throw new Error(
      `"${name}" is${kind} not an image format that can be read on-device. Supported image formats are: ${supportedImageFormatLabels.join(', ')}.`,
    )
  }
  const { size } = await stat(path).catch((error: unknown) => {
    throw new Error(`Could not open "${path}": ${reasonOf(error)}`)
  })
  if (size > MAX_IMAGE_INPUT_BYTES)
    throw new Error(
      `"${name}" is ${(size / MIB).toFixed(1)} MB, which is larger than the ${Math.round(MAX_IMAGE_INPUT_BYTES / MIB)} MB limit for images. Save a smaller copy and try again.`,
    )
  if (format.handling === 'convert')
    throw new Error(
      `"${name}" is a ${format.label} image, which this device cannot convert for the model. Save it as a PNG or JPEG and try again.`,
    )
  const bytes = await readFile(path).catch((error: unknown) => {
    throw new Error(`Could not read "${path}": ${reasonOf(error)}`)
  })
  return imageBlock(`data:${format.mimeType};base64,${bytes.toString('base64')}`, name)
}

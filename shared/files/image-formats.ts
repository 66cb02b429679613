import { fileExtension } from './paths.ts'

/** How a picture reaches a model: as it is, or made anew as PNG first. */
export interface ImageFormat {
  readonly extension: string
  readonly mimeType: string
  readonly handling: 'direct' | 'convert'
  readonly label: string
}

/** The pictures that can be attached. */
export const IMAGE_FORMATS: readonly ImageFormat[] = [
  { extension: 'png', mimeType: 'image/png', handling: 'direct', label: 'PNG' },
  { extension: 'jpg', mimeType: 'image/jpeg', handling: 'direct', label: 'JPEG' },
  { extension: 'jpeg', mimeType: 'image/jpeg', handling: 'direct', label: 'JPEG' },
  { extension: 'jfif', mimeType: 'image/jpeg', handling: 'direct', label: 'JPEG' },
  { extension: 'bmp', mimeType: 'image/bmp', handling: 'direct', label: 'BMP' },
  { extension: 'gif', mimeType: 'image/gif', handling: 'direct', label: 'GIF' },
  { extension: 'tga', mimeType: 'image/x-tga', handling: 'direct', label: 'TGA' },
  { extension: 'pnm', mimeType: 'image/x-portable-anymap', handling: 'direct', label: 'PNM' },
  { extension: 'ppm', mimeType: 'image/x-portable-pixmap', handling: 'direct', label: 'PPM' },
  { extension: 'pgm', mimeType: 'image/x-portable-graymap', handling: 'direct', label: 'PGM' },
  { extension: 'webp', mimeType: 'image/webp', handling: 'convert', label: 'WebP' },
  { extension: 'tif', mimeType: 'image/tiff', handling: 'convert', label: 'TIFF' },
  { extension: 'tiff', mimeType: 'image/tiff', handling: 'convert', label: 'TIFF' },
  { extension: 'avif', mimeType: 'image/avif', handling: 'convert', label: 'AVIF' },
  { extension: 'heic', mimeType: 'image/heic', handling: 'convert', label: 'HEIC' },
  { extension: 'heif', mimeType: 'image/heif', handling: 'convert', label: 'HEIF' },
]

/** Larger files are refused. */
export const MAX_IMAGE_INPUT_BYTES = 25 * 1024 * 1024
/** A model gets larger pictures scaled down until they fit into a square of this size. */
export const MAX_IMAGE_INPUT_EDGE_PX = 1536

export const imageFormatFor = (path: string): ImageFormat | undefined => {
  const extension = fileExtension(path)
  return IMAGE_FORMATS.find((format) => format.extension === extension)
}

export const isImageFilePath = (path: string): boolean => imageFormatFor(path) !== undefined

/** For people who are told what they can attach. */
export const supportedImageFormatLabels: readonly string[] = [
  ...new Set(IMAGE_FORMATS.map(({ label }) => label)),
]

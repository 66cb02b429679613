/**
 * What can be told of a file from its name, on every system alike.
 *
 * For others:
 * - `portableFileName`: a name that every system takes
 * - `fileExtension`, `isImageFilePath`, `detectFormat`: what a file is, from its name
 */

export {
  type Attachment,
  attachmentListItem,
  summarizeAttachments,
} from './attachments.ts'
export { type DocumentFormat, detectFormat, formatLabel } from './document-formats.ts'
export { exportFileName } from './export-file-name.ts'
export { expandFileExtensions, fileMatchesExtensions, normalizeFileExtensions } from './extension-groups.ts'
export {
  type ImageFormat,
  imageFormatFor,
  isImageFilePath,
  MAX_IMAGE_INPUT_BYTES,
  MAX_IMAGE_INPUT_EDGE_PX,
  supportedImageFormatLabels,
} from './image-formats.ts'
export { fileExtension, fileNameFromPath } from './paths.ts'
export { portableFileName } from './portable-name.ts'
export { detectTabularFormat, type TabularFormat } from './tabular-formats.ts'
export { getUrlFileName, isPlainFileName } from './url-file-name.ts'

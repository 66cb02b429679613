import type { DocumentReadResult } from '#main/documentWorker'
import { type DocumentFormat, fileNameFromPath, formatLabel } from '#shared/files'
import { failed, type ToolFailure } from '../tools/index.ts'

/** Opens what the model is told of documents that this computer can't read or change whole. */
const DOCUMENT_COMPLEX = 'DOCUMENT_COMPLEX'
const usualReason = 'complex formatting'

/** The note that stands ahead of a document's text, or instead of it when there is none. */
export const documentReadNotice = (
  format: DocumentFormat,
  path: string,
  { markdown, imageOnly, tooComplex, reason = usualReason }: DocumentReadResult,
): { readonly notice: string; readonly hasText: boolean } => {
  const label = formatLabel(format)
  if (imageOnly)
    return {
      notice: `${DOCUMENT_COMPLEX}: This ${label} document appears to be scanned/image-based with no extractable text. On-device reading cannot perform OCR, so its contents cannot be read. Tell the user that "${fileNameFromPath(path)}" could not be read because it has no text layer.`,
      hasText: false,
    }
  const hasText = markdown.trim() !== ''
  if (tooComplex)
    return {
      notice: `${DOCUMENT_COMPLEX}: This ${label} document contains ${reason} that cannot be edited in place without losing content. You can still read and summarize it, but if the user asked to EDIT or modify this file directly, tell them it is too complex to edit reliably and suggest creating a new document instead. Extracted contents (read-only):\n\n${hasText ? '' : '(no text found)'}`,
      hasText,
    }
  return { notice: hasText ? '' : `(Document "${path}" has no readable text.)`, hasText }
}

/** Why a document stays as it is. */
export const documentEditRefusal = (
  format: DocumentFormat,
  name: string,
  { reason = usualReason, imageOnly }: Pick<DocumentReadResult, 'reason' | 'imageOnly'>,
): ToolFailure =>
  imageOnly
    ? failed(
        `${DOCUMENT_COMPLEX}: "${name}" is a scanned/image-based ${formatLabel(format)} document with no extractable text, so it cannot be edited on-device. Tell the user it must be edited manually.`,
      )
    : failed(
        `${DOCUMENT_COMPLEX}: "${name}" is a ${formatLabel(format)} document containing ${reason} that cannot be edited in place without losing content. Tell the user it is too complex to edit reliably, and offer to create a new document with the changes instead.`,
      )

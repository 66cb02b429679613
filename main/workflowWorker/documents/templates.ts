import { stat } from 'node:fs/promises'
import type { DocumentWriteOptions } from '#main/documentWorker'
import { type DocumentFormat, fileExtension } from '#shared/files'
import type { DocumentTemplates } from '#shared/settings'

type TemplateFormat = keyof DocumentTemplates

const TEMPLATE_EXTENSIONS: Readonly<Record<TemplateFormat, string>> = {
  docx: '.docx',
  pptx: '.pptx',
  xlsx: '.xlsx',
}

const templateFormatFor = (format: DocumentFormat): TemplateFormat | undefined =>
  format === 'pdf' ? undefined : format

/** The person's template for new documents, while it is where it was; without one they get our own look. */
export const resolveDocumentTemplate = async (
  format: DocumentFormat,
  templates: Partial<DocumentTemplates> | null | undefined,
): Promise<NonNullable<DocumentWriteOptions['template']>> => {
  const kind = templateFormatFor(format)
  const path = kind && templates?.[kind]
  if (typeof path !== 'string') return {}
  const userFilePath = path.trim()
  if (`.${fileExtension(userFilePath)}` !== TEMPLATE_EXTENSIONS[kind as TemplateFormat]) return {}
  const status = await stat(userFilePath).catch(() => null)
  return status?.isFile() ? { userFilePath } : {}
}

import { fileExtension } from './paths.ts'

/** Extensions that stand for each other: a tool that wants one of a group can use the others too. */
const groups = [
  'txt text md markdown json jsonl ndjson log yaml yml xml ini toml',
  'csv tsv xlsx xlsm xls ods',
  'docx doc odt rtf',
  'pptx ppt odp',
  'html htm',
  'png jpg jpeg gif bmp webp tif tiff heic heif avif',
].map((group) => group.split(' '))

/** Extensions as ".PDF" and "*.docx" name them, in one form; null where any file will do. */
export const normalizeFileExtensions = (list: readonly unknown[] | null | undefined): string[] | null => {
  const extensions = (list ?? [])
    .map((entry) =>
      typeof entry === 'string'
        ? entry
            .trim()
            .replace(/^\*?\./, '')
            .toLowerCase()
        : '',
    )
    .filter((extension) => extension !== '' && extension !== '*')
  return extensions.length > 0 ? [...new Set(extensions)] : null
}

/** With everything that belongs together, the list's own extensions first. */
export const expandFileExtensions = (list: readonly unknown[] | null | undefined): string[] | null => {
  const extensions = normalizeFileExtensions(list)
  if (!extensions) return null
  const related = groups.filter((group) => group.some((extension) => extensions.includes(extension)))
  return [...new Set([...extensions, ...related.flat()])]
}

export const fileMatchesExtensions = (
  fileName: string,
  extensions: readonly unknown[] | null | undefined,
): boolean => expandFileExtensions(extensions)?.includes(fileExtension(fileName)) ?? true

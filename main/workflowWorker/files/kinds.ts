import { fileExtension, fileNameFromPath, isImageFilePath } from '#shared/files'
import { failed, type ToolFailure } from '../tools/index.ts'

const kinds: Readonly<Record<string, string>> = {
  'a Word document': 'docm dotx odt rtf pages',
  'a PowerPoint document': 'pptm potx odp key',
  'an Excel workbook': 'xltx ods numbers',
  'an audio or video file':
    'mp3 m4a aac wav flac ogg oga opus wma aiff mp4 m4v mov mkv webm avi wmv flv mpg mpeg 3gp',
  'an archive': 'zip 7z rar gz tgz bz2 xz tar',
  'a picture': 'psd ico svgz',
}

const kindOf = (path: string): string | undefined => {
  const extension = fileExtension(path)
  if (isImageFilePath(path)) return 'a picture'
  return Object.keys(kinds).find((kind) => kinds[kind]?.split(' ').includes(extension))
}

/**
 * Why a file can't be treated as text; null for all others. Read as text such a file is noise, and a text under
 * such a name opens nowhere.
 */
export const whyNoText = (path: string): ToolFailure | null => {
  const kind = kindOf(path)
  return kind
    ? failed(
        `Error: "${fileNameFromPath(path)}" is ${kind}, which can't be read or written. Plain text works, such as .txt, .md, .csv, .html or .json, and so do .docx, .xlsx, .pptx and .pdf: offer one of these, or tell the user.`,
      )
    : null
}

import type { Translate } from '#shared/localization'
import type { IconName } from '#shared/theme'
import { isImageFilePath } from './image-formats.ts'

/** What somebody gives a command or a workflow along the way. */
export interface Attachment {
  readonly kind: 'file' | 'folder'
  readonly name: string
  readonly path: string
}

/** Short enough to be read as what kind of file it is. */
const shownExtensionOf = (name: string): string[] => {
  const [, extension] = /.\.([a-z\d]{1,5})$/i.exec(name) ?? []
  return extension ? [extension.toUpperCase()] : []
}

/** "2 files, 1 folder · PDF, DOCX". */
export const summarizeAttachments = (items: readonly Attachment[], translate: Translate): string => {
  const files = items.filter(({ kind }) => kind !== 'folder')
  const countOf = (kind: 'files' | 'folders', count: number) =>
    translate(`common:microphone.context.attachmentSummary.${kind}`, { count })
  const folderCount = items.length - files.length
  const counts = {
    files: countOf('files', files.length),
    folders: countOf('folders', folderCount),
  }
  const summary =
    folderCount === 0
      ? counts.files
      : files.length === 0
        ? counts.folders
        : translate('common:microphone.context.attachmentSummary.mixed', counts)

  const extensions = [...new Set(files.flatMap(({ name }) => shownExtensionOf(name)))]
  if (extensions.length === 0) return summary
  const more = extensions.length > 3 ? ` +${extensions.length - 3}` : ''
  return `${summary} · ${extensions.slice(0, 3).join(', ')}${more}`
}

/** An attachment as lists show it. */
export const attachmentListItem = ({
  kind,
  name,
  path,
}: Attachment): { id: string; label: string; title: string; icon: IconName } => ({
  id: path,
  label: name,
  title: path,
  icon: kind === 'folder' ? 'folder' : isImageFilePath(path) ? 'iosPhotos' : 'files',
})

import { fileExtension } from '#shared/files'

const transcribable = new Set('mp3 wav m4a aac flac ogg oga opus weba webm mp4 m4v mov mkv'.split(' '))
/** Sound or films in a form that this application can't read. */
const unsupported = new Set('avi wma wmv flv amr 3gp aiff aif'.split(' '))

/** Whether what is said in a file can be written down; null for what is neither sound nor a film. */
export const mediaKind = (path: string): 'supported' | 'unsupported' | null => {
  const extension = fileExtension(path)
  if (transcribable.has(extension)) return 'supported'
  return unsupported.has(extension) ? 'unsupported' : null
}

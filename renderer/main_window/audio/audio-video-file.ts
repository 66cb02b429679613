import { fileExtension } from '#shared/files'

const types = [
  'audio/mpeg',
  'audio/wav',
  'audio/ogg',
  'audio/mp4',
  'audio/webm',
  'video/mp4',
  'video/webm',
  'video/ogg',
  'video/quicktime',
  'video/avi',
]
const extensions = ['mp3', 'wav', 'ogg', 'mp4', 'webm', 'mov', 'avi']

/** Whether there is something to hear in the file; the system doesn't know every file's type. */
export const isAudioVideoFile = ({ name, type }: Pick<File, 'name' | 'type'>): boolean =>
  types.includes(type) || extensions.includes(fileExtension(name))

/** Files and folders of the person, as far as a window has to do with them. */
export { useFileDrop } from './use-file-drop.ts'

/**
 * Files and folders of the person, as far as a window has to do with them.
 *
 * For others:
 * - `useFileDrop`: files and folders that people drop on something
 */

export { useFileDrop } from './use-file-drop.ts'

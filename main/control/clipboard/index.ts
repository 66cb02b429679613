/** The clipboard as a way to other programs, which leaves on it what the person had there. */
export { PreservedClipboard } from './preserved-clipboard.ts'

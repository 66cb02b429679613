/**
 * The clipboard as a way to other programs, which leaves on it what the person had there.
 *
 * For others:
 * - `PreservedClipboard`: pasting without losing what the person had copied
 */

export { PreservedClipboard } from './preserved-clipboard.ts'

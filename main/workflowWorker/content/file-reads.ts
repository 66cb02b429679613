import { fileNameFromPath } from '#shared/files'
import { firstCharacters } from '#shared/lib'
import type { ContentLedgerItem } from '#shared/workflow'
import { savedContentHint } from './hints.ts'
import { LARGEST_TEXT_FILE, TOOL_RESULT_CAP } from './limits.ts'
import { quoted } from './quoted.ts'
import type { ContentCall, SavedContent } from './saved-content.ts'

/** What stands around a text that is shown takes some room too. */
const SHOWN_CHARS = TOOL_RESULT_CAP - 600

/** Keeps what was read of a file, whose path finds it again. */
export const registerFileRead = (
  content: SavedContent,
  call: ContentCall,
  path: string,
  text: string,
  label = `File: ${fileNameFromPath(path)}`,
): ContentLedgerItem =>
  content.registerContent(call, {
    kind: 'observed',
    label,
    text: firstCharacters(text, LARGEST_TEXT_FILE),
    url: path,
  })

/** A piece of a saved text, and how the model comes to the rest. */
export const showContent = (id: string, text: string, from = 0, what = ''): string => {
  const shown = firstCharacters(text.slice(from), SHOWN_CHARS)
  const end = from + shown.length
  const place = shown.length < text.length ? ` (characters ${from + 1} to ${end} of ${text.length})` : ''
  const more = end < text.length ? `\n${savedContentHint([id], end)}` : ''
  return `${quoted(`${id}${what}${place}`, shown)}${more}`
}

/** A file that was read, as the model sees it. `length` is that of its text, of which a huge document keeps a part. */
export const fileReadView = (
  { id, url, text }: ContentLedgerItem,
  length: number,
  isPartial = false,
): string => {
  const lines = isPartial ? ', only the lines that were asked for' : ''
  const part = text.length < length ? `, ONLY THE FIRST PART of ${length} characters: tell the user` : ''
  return showContent(id, text, 0, `: ${url}${lines}${part}`)
}

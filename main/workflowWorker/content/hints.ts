import { firstCharacters, inOneLine } from '#shared/lib'
import type { ContentLedgerItem } from '#shared/workflow'
import { SAVED_PREVIEW_CHARS, TOOL_RESULT_CAP } from './limits.ts'
import { quoted } from './quoted.ts'

/** A text in one line. */
export const contentPreview = (text: string, length: number): string => {
  const line = inOneLine(text.slice(0, 4 * length))
  return line.length > length ? `${firstCharacters(line, length - 1)}…` : line
}

/** Tells the model how it comes to the rest of a text, of which it has seen so many characters. */
export const savedContentHint = (ids: readonly string[], shown?: number): string => {
  const saved = `The full text is saved as ${ids.map((id) => `"${id}"`).join(', ')}`
  const from = shown === undefined ? '' : ` and from=${shown}`
  return `${saved}: call get_stored_content with contentRef "${ids[0]}"${from} to read on.`
}

/** The beginning and the end of an answer that is too long for the model. */
export const truncateToolResultText = (text: string, saved: readonly ContentLedgerItem[] = []): string => {
  if (text.length <= TOOL_RESULT_CAP) return text
  const head = firstCharacters(text, Math.floor(0.75 * TOOL_RESULT_CAP))
  const tail = text.slice(-Math.max(200, Math.floor(0.15 * TOOL_RESULT_CAP)))
  const [only] = saved
  const isBeginning = saved.length === 1 && only?.text.startsWith(head)
  const ids = saved.map(({ id }) => id)
  const hint = ids.length > 0 ? ` ${savedContentHint(ids, isBeginning ? head.length : undefined)}` : ''
  return `${head}\n\n[...truncated, ${text.length} chars total.${hint}]\n\n${tail}`
}

/** The beginning of a saved text, with what the model needs to go on. */
const previewOf = ({ id, text }: ContentLedgerItem): string => {
  const rest = text.length - SAVED_PREVIEW_CHARS
  return rest > 0
    ? `${firstCharacters(text, SAVED_PREVIEW_CHARS)}\n…(+${rest} more characters, all saved as ${id})`
    : text
}

/** What a tool answers that has written a text: "Summarized and saved as g2 …". */
export const describeTransformResult = (verbPhrase: string, item: ContentLedgerItem, note = ''): string => {
  const { id, text } = item
  return [
    `${verbPhrase} and saved as ${id} (${text.length} characters).${note && ` ${note}`}`,
    quoted(id, previewOf(item)),
    `This is now the stored content (id ${id}). If it answers the goal, deliver it with the right OUTPUT tool NEXT — write_user_file to save a document/table, type_stored_content to type it, or draft_email/draft_gmail for an email — passing contentRef "${id}" to be explicit. Do NOT run generate_text/summarize_text/translate_text again for this same content.`,
  ].join('\n\n')
}

/** What the model must know when it worked on a part of a text only. */
export const referenceLossNote = (isTruncated: boolean, fullLength: number, keptLength: number): string => {
  if (!isTruncated || fullLength <= 0 || keptLength >= fullLength) return ''
  const ratio = keptLength / fullLength
  const percent = Math.round(100 * ratio)
  return ratio > 0.8
    ? `Note: the reference text was trimmed to ${percent}% (${keptLength} of ${fullLength} characters) to fit the model's window.`
    : `WARNING — INCOMPLETE SOURCE: only ${percent}% of the reference reached the model (${keptLength} of ${fullLength} characters), cut from the START of the text. Any count, total, distinct-value list, or "how many" statement in the text above is therefore UNRELIABLE — the missing portion is not a random sample. Do NOT present those figures as fact. For a table (.csv/.tsv/Excel) use analyze_table, which computes exact figures over every row; otherwise tell the user the source was too large to read in full.`
}

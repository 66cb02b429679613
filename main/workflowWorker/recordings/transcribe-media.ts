import { basename } from 'node:path'
import { z } from 'zod'
import { firstCharacters } from '#shared/lib'
import {
  formatDuration,
  formatTranscript,
  type MediaTranscript,
  mediaKind,
  transcriptFormats,
} from '#shared/transcripts'
import type { ContentLedgerItem } from '#shared/workflow'
import {
  quoted,
  registerFileRead,
  SAVED_PREVIEW_CHARS,
  savedContentHint,
  savedContentOf,
  TOOL_RESULT_CAP,
} from '../content/index.ts'
import {
  alreadyReadMessage,
  defineFileTool,
  fuzzyNote,
  notFoundMessage,
  reading,
  smartResolve,
} from '../files/index.ts'
import { failed } from '../tools/index.ts'

const TOOL = 'transcribe_media'

/** Transcripts of this run, with the way in which they were laid out. */
const newTranscripts = () => new Set<string>()

const factsOf = ({ durationSeconds, language }: MediaTranscript): string =>
  [formatDuration(durationSeconds), language && language.charAt(0).toUpperCase() + language.slice(1)]
    .filter(Boolean)
    .join(', ')

const speakerNote = ({ speakerSource, speakerCount }: MediaTranscript): string =>
  speakerSource
    ? `Speakers are labelled from separate stereo channels (${speakerCount} speakers).`
    : 'No speaker labels: the audio is one mixed track, so speakers cannot be told apart on-device. If the user asks who said what, infer it only from what is said and say it is inferred.'

const shownText = ({ id, text }: ContentLedgerItem): string => {
  const rest = `\n…\n[Showing the first ${SAVED_PREVIEW_CHARS} of ${text.length} characters. ${savedContentHint([id], SAVED_PREVIEW_CHARS)}]`
  const shown =
    text.length > TOOL_RESULT_CAP - 1000 ? firstCharacters(text, SAVED_PREVIEW_CHARS) + rest : text
  return quoted(id, shown)
}

export const transcribeMedia = defineFileTool({
  name: TOOL,
  description: 'Write down what is said in an audio or video file, with times.',
  isGathering: true,
  input: z.object({
    filePath: z.string(),
    format: z.enum(transcriptFormats).optional(),
    language: z.string().optional().describe('Code or English name, if known'),
  }),
  brings: 'private',
  acts: reading('file', ({ filePath }) => filePath),
  run: async ({ filePath, format = 'timestamped', language }, files, context) => {
    const found = await smartResolve(files, filePath, { kind: 'file' })
    if (!found.exists) return notFoundMessage(TOOL, filePath, found)
    const { path } = found
    await files.assertAllowed(path, 'read')
    const name = basename(path)
    const kind = mediaKind(path)
    if (kind === 'unsupported')
      return failed(
        `Error (${TOOL}): "${name}" is in a format that cannot be decoded on this device. Tell the user to convert it to MP3, M4A, WAV or MP4 and try again.`,
      )
    if (!kind)
      return failed(
        `Error (${TOOL}): "${name}" is not an audio or video file. Use read_user_file for documents and text.`,
      )

    const content = savedContentOf(context)
    const transcripts = context.forRun(newTranscripts)
    const key = `${path}|${format}`
    if (transcripts.has(key)) return alreadyReadMessage(TOOL, content, path)
    const transcript = await context.followHost(context.tellProgress)('transcribe-media', path, language)
    transcripts.add(key)

    const note = fuzzyNote(filePath, found)
    if (transcript.segments.length === 0)
      return `${note}No speech was found in "${name}" (${formatDuration(transcript.durationSeconds)} long).`
    const text = formatTranscript(transcript, format)
    // People read the text itself, not how the model finds the rest of it.
    context.notes.resultSummary = firstCharacters(text, SAVED_PREVIEW_CHARS)
    const item = registerFileRead(content, context, path, text, `Transcript: ${name}`)
    const times =
      format === 'timestamped'
        ? ' Times in [brackets] are offsets from the start of the file — cite them when pointing to a moment.'
        : ''
    return `${note}Transcript of "${name}" (${factsOf(transcript)}), saved as ${item.id}. ${speakerNote(transcript)}${times}\n\n${shownText(item)}\n\nTo save it as a file, call write_user_file with contentRef "${item.id}". The user sees it only when you pass that contentRef to respond_to_user.`
  },
})

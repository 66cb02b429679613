import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { makeTemporaryFolder } from '#main/node'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { MediaTranscriber } from '#main/speech/media'
import { timeLimit } from '#shared/lib'
import type { TimedSegment } from '#shared/transcripts'

/** Somebody waits for their skill, which can do without their words. */
const LONGEST_WAIT_MS = 30 * 60_000

interface NarrationParts {
  readonly transcriber: Pick<MediaTranscriber, 'transcribeMediaFile'>
  /** Has the speech server start. */
  readonly prewarm: () => void
  /** In which language the person speaks, as a tag. */
  readonly language: () => string
}

/** Writes down what somebody says while they show something. Their voice is kept only that long. */
export const transcribeNarration = async (
  { transcriber, language }: Pick<NarrationParts, 'transcriber' | 'language'>,
  audio: Uint8Array,
): Promise<readonly TimedSegment[]> => {
  const folder = await makeTemporaryFolder('narration')
  try {
    const path = join(folder, 'narration.webm')
    await writeFile(path, audio, { mode: 0o600 })
    const options = { language: language(), signal: timeLimit(LONGEST_WAIT_MS) }
    return (await transcriber.transcribeMediaFile(path, options)).segments
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

export const registerNarrationRequests = (parts: NarrationParts): void => {
  onIpcEvent('recorder-listens', () => parts.prewarm())
  handleIpcInvoke('recorder-transcribe', (_event, audio) => transcribeNarration(parts, audio))
}

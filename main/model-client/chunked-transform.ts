import { MAX_NEW_TOKENS } from '#shared/models'
import { outputCap, roomForOutput } from './budgets.ts'
import { type ChunkedOptions, type ChunkStep, PieceWriter } from './piece-writer.ts'
import type { GenerationClient } from './records.ts'

const LEAST_OUTPUT = 256
/** Texts in these signs have no blanks between their sentences. */
const withoutBlanks = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]$/u

export interface TransformOptions extends ChunkedOptions {
  readonly progressMessage?: string
  /** The line breaks that stood behind each chunk but the last. Without them each is a paragraph. */
  readonly breaks?: readonly string[]
}

interface TransformHooks {
  readonly shouldAbort?: () => boolean
  readonly onProgress?: (step: ChunkStep) => void
  /** All pieces together are the text that comes back. */
  readonly onToken?: (text: string) => void
}

/** Has the model work through a long text chunk by chunk. Null when it was aborted. */
export const chunkedTransform = async (
  client: GenerationClient,
  chunks: readonly string[],
  options: TransformOptions = {},
  { shouldAbort, onProgress, onToken }: TransformHooks = {},
): Promise<string | null> => {
  const { systemPrompt, breaks, progressMessage: message = 'Processing content...' } = options
  const cap = outputCap(client, options.maxNewTokens || MAX_NEW_TOKENS)
  const writer = new PieceWriter(client, options, shouldAbort)
  const totalChunks = chunks.length
  let whole = ''
  onProgress?.({ message, currentChunk: 1, totalChunks })
  for (const [index, chunk] of chunks.entries()) {
    if (shouldAbort?.()) return null
    onProgress?.({ message, currentChunk: index + 1, totalChunks })
    if (index > 0) {
      const between = (breaks?.[index - 1] ?? '\n\n') || (withoutBlanks.test(whole) ? '' : ' ')
      onToken?.(between)
      whole += between
    }
    const name = `transform chunk ${index + 1}/${totalChunks}`
    const room = roomForOutput(client, chunk.length, systemPrompt?.length ?? 0)
    const text = await writer.write({
      label: `transform ${index + 1}/${totalChunks}`,
      name,
      prompt: chunk,
      systemPrompt,
      maxNewTokens: Math.max(LEAST_OUTPUT, Math.min(cap, room)),
      onToken,
    })
    if (text === null) return null
    whole += text
  }
  return whole
}

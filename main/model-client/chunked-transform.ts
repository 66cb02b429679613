import { createLogger } from '#main/node'
import { MAX_NEW_TOKENS } from '#shared/models'
import { outputCap, roomForOutput } from './budgets.ts'
import { type ChunkedOptions, type ChunkStep, PieceWriter } from './piece-writer.ts'
import type { GenerationClient } from './records.ts'

const logger = createLogger('[chunkedGeneration]:')

const LEAST_OUTPUT = 256
const BETWEEN_CHUNKS = '\n\n'

export interface TransformOptions extends ChunkedOptions {
  readonly progressMessage?: string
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
  const { systemPrompt, progressMessage: message = 'Processing content...' } = options
  const cap = outputCap(client, options.maxNewTokens || MAX_NEW_TOKENS)
  const writer = new PieceWriter(client, options, shouldAbort)
  const totalChunks = chunks.length
  const texts: string[] = []
  onProgress?.({ message, currentChunk: 1, totalChunks })
  for (const [index, chunk] of chunks.entries()) {
    if (shouldAbort?.()) return null
    onProgress?.({ message, currentChunk: index + 1, totalChunks })
    if (index > 0) onToken?.(BETWEEN_CHUNKS)
    const name = `transform chunk ${index + 1}/${totalChunks}`
    if (options.verbose) logger.debug(name)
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
    texts.push(text)
  }
  return texts.join(BETWEEN_CHUNKS)
}

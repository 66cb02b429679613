import { createLogger } from '#main/node'
import { AVG_CHARS_PER_TOKEN, MAX_NEW_TOKENS } from '#shared/models'
import { clampSummarizeOutput, getSummarizeInputBudget } from './budgets.ts'
import { type ChunkedOptions, type ChunkStep, type PieceRequest, PieceWriter } from './piece-writer.ts'
import type { GenerationClient } from './records.ts'
import { TokenLimitStrategy } from './token-limit-strategy.ts'

const logger = createLogger('[chunkedGeneration]:')

const MOST_ROUNDS = 8
const NOTE_SHARE = 0.15
const LEAST_NOTE = 64
const MOST_NOTE = 512

const MAP_SYSTEM_PROMPT =
  'You are taking notes on one section of a longer document. Write a detailed, information-dense summary of this section that preserves the key facts, figures, names, dates, decisions, and arguments. Do not add preamble or commentary — output only the notes. Aim for roughly 300-400 words.'
const REDUCE_SYSTEM_PROMPT =
  'You are consolidating notes taken across several sections of a longer document. Merge the provided notes into a single detailed set of notes, removing duplication while preserving the key facts, figures, names, dates, decisions, and arguments. Do not add preamble or commentary — output only the notes. Aim for roughly 300-400 words.'
const FINAL_SYNTHESIS_GUIDANCE =
  'The provided text is a set of consolidated notes that already condense the entire original document. Apply the instruction to these notes as if they were the document itself, but do not condense them further: rephrase, organize, and polish them into a coherent response that preserves the breadth of the notes. Unless the instruction specifies a length, aim for a length similar to the notes themselves.'

export interface SummarizeOptions extends ChunkedOptions {
  /** What a request may read. */
  readonly maxInputTokens?: number
}

interface SummarizeHooks {
  readonly shouldAbort?: () => boolean
  readonly onProgress?: (step: ChunkStep) => void
  /** Only the last request writes what the person gets. */
  readonly onFinalToken?: (text: string) => void
}

const noteTokens = (chunk: string): number => {
  const tokens = Math.floor(Math.floor(chunk.length / AVG_CHARS_PER_TOKEN) * NOTE_SHARE)
  return Math.min(MOST_NOTE, Math.max(LEAST_NOTE, tokens))
}

interface Round {
  readonly chunks: readonly string[]
  readonly systemPrompt: string
  readonly message: string
  /** How the log calls its requests and its chunks. */
  readonly label: string
  readonly name: string
  /** When the model wrote nothing at all. */
  readonly failure: string
}

/** Has the model write notes on each chunk. Null when it was aborted. */
const takeNotes = async (
  writer: PieceWriter,
  { chunks, systemPrompt, message, label, name, failure }: Round,
  { shouldAbort, onProgress }: SummarizeHooks,
): Promise<string | null> => {
  const notes: string[] = []
  const totalChunks = chunks.length
  onProgress?.({ message, currentChunk: 1, totalChunks })
  for (const [index, chunk] of chunks.entries()) {
    const currentChunk = index + 1
    const position = `${currentChunk}/${totalChunks}`
    if (shouldAbort?.()) return null
    onProgress?.({ message, currentChunk, totalChunks })
    const request: PieceRequest = {
      label: `${label} ${position}`,
      name: `${name} ${position}`,
      prompt: chunk,
      systemPrompt,
      maxNewTokens: noteTokens(chunk),
    }
    const text = await writer.write(request)
    if (text === null) return null
    if (text.trim()) notes.push(text)
    else logger.warn(`${request.name} produced no text — skipping it`)
  }
  if (notes.length === 0)
    throw new Error(
      `chunkedSummarize: ${failure}; refusing to generate a final summary from the instruction alone`,
    )
  return notes.join('\n\n')
}

/**
 * Summarises a text that is too long for one request: first each chunk, then these notes until they fit, and
 * last the whole. Null when it was aborted.
 */
export const chunkedSummarize = async (
  client: GenerationClient,
  chunks: readonly string[],
  options: SummarizeOptions = {},
  hooks: SummarizeHooks = {},
): Promise<string | null> => {
  const { systemPrompt } = options
  const { shouldAbort, onProgress, onFinalToken } = hooks
  const maxNewTokens = options.maxNewTokens || MAX_NEW_TOKENS
  const maxInputTokens = options.maxInputTokens ?? getSummarizeInputBudget(client)
  const writer = new PieceWriter(client, options, shouldAbort)

  let notes = await takeNotes(
    writer,
    {
      chunks,
      systemPrompt: MAP_SYSTEM_PROMPT,
      message: 'Analyzing content...',
      label: 'map',
      name: 'map chunk',
      failure: `all ${chunks.length} map chunks produced empty summaries`,
    },
    hooks,
  )

  const strategy = new TokenLimitStrategy()
  const countTokens = client.countTokens?.bind(client)
  for (let round = 1; notes !== null && round <= MOST_ROUNDS; round++) {
    const context = maxInputTokens + maxNewTokens
    const plan = await strategy.handleTokenLimit(notes, systemPrompt, context, 'summarize', {
      maxInputTokens,
      ...(countTokens && { countTokens }),
    })
    const { chunks: parts = [] } = plan
    if (parts.length <= 1) break
    logger.info(`reduction round ${round}: ${parts.length} chunks`)
    notes = await takeNotes(
      writer,
      {
        chunks: parts,
        systemPrompt: REDUCE_SYSTEM_PROMPT,
        message: 'Condensing summary...',
        label: `reduce r${round}`,
        name: `reduce round ${round} chunk`,
        failure: `reduce round ${round} produced no usable summaries`,
      },
      hooks,
    )
  }

  if (notes === null || shouldAbort?.()) return null
  onProgress?.({ message: 'Writing summary...', currentChunk: 0, totalChunks: 0 })
  const guidance = systemPrompt ? `${systemPrompt}\n\n${FINAL_SYNTHESIS_GUIDANCE}` : FINAL_SYNTHESIS_GUIDANCE
  return writer.write({
    label: 'final summary',
    name: 'final summary',
    prompt: notes,
    systemPrompt: guidance,
    maxNewTokens: clampSummarizeOutput(client, notes.length, guidance.length, maxNewTokens),
    onToken: onFinalToken,
  })
}

import { z } from 'zod'
import {
  type ChunkStep,
  chunkedSummarize,
  chunkedTransform,
  clampSummarizeOutput,
  getSummarizeInputBudget,
  getTransformInputBudget,
  SUMMARIZE_MAX_INPUT_TOKENS,
  SUMMARIZE_MAX_INPUT_TOKENS_CPU,
  TokenLimitStrategy,
} from '#main/model-client'
import { createLogger } from '#main/node'
import { messageOf } from '#shared/lib'
import { MAX_NEW_TOKENS } from '#shared/models'
import { contentPreview, contentRef, describeTransformResult, savedContentOf } from '../content/index.ts'
import {
  defineTool,
  failed,
  harmless,
  nothing,
  type Tool,
  type ToolAnswer,
  type ToolContext,
} from '../tools/index.ts'
import { findInput } from './find-input.ts'

const logger = createLogger('[DesktopToolsService]')

const TRANSFORM_MAX_INPUT_CHARS = 1_000_000

const EDITING_PROMPT =
  'You are an expert text editor. Transform the provided text according to the instructions. Provide only the transformed text, without explanations or preamble.'

interface Rework {
  readonly text: string
  readonly systemPrompt: string
  readonly task: 'summarize' | 'rewrite' | 'translate'
}

interface Plan extends Rework {
  /** The tokens that one request may read. */
  readonly budget: number
}

/** The pieces in which the model gets a text; one when it can read all of it at once. */
const splitText = async (
  { generationModel: model }: ToolContext,
  { text, systemPrompt, task, budget }: Plan,
): Promise<readonly string[]> => {
  const context = budget + MAX_NEW_TOKENS
  const { chunks = [text] } = await new TokenLimitStrategy().handleTokenLimit(
    text,
    systemPrompt,
    context,
    task,
    {
      maxInputTokens: budget,
      ...(model.countTokens && { countTokens: model.countTokens }),
    },
  )
  logger.info(
    `${task}: providerContext=${model.getContextLength()} inputBudget=${budget}tok inputChars=${text.length} chunks=${chunks.length}`,
  )
  return chunks
}

const progressOf =
  ({ tellProgress }: ToolContext) =>
  ({ currentChunk, totalChunks }: ChunkStep) =>
    tellProgress({ currentChunk, totalChunks })

/** First the pieces of a long text, then all of them together. */
const summarize = async (context: ToolContext, rework: Rework): Promise<string | null> => {
  const { generationModel: model, settings } = context
  const { text, systemPrompt } = rework
  const budget = getSummarizeInputBudget(
    model,
    settings.backendInfo.cpuFallback ? SUMMARIZE_MAX_INPUT_TOKENS_CPU : SUMMARIZE_MAX_INPUT_TOKENS,
  )
  const chunks = await splitText(context, { ...rework, budget })
  if (chunks.length > 1) {
    const options = { systemPrompt, maxNewTokens: MAX_NEW_TOKENS, maxInputTokens: budget }
    return chunkedSummarize(model, chunks, options, { onProgress: progressOf(context) })
  }
  const maxNewTokens = clampSummarizeOutput(model, text.length, systemPrompt.length, MAX_NEW_TOKENS)
  const request = { prompt: text, systemPrompt, genConfig: { maxNewTokens }, callbacks: {} }
  return (await model.generate(request)).text
}

/** Piece by piece, each as long as it was. */
const transform = async (context: ToolContext, rework: Rework): Promise<string | null> => {
  const { generationModel: model } = context
  const { systemPrompt } = rework
  const chunks = await splitText(context, { ...rework, budget: getTransformInputBudget(model) })
  const options = { systemPrompt, maxNewTokens: MAX_NEW_TOKENS }
  return chunkedTransform(model, chunks, options, {
    ...(chunks.length > 1 && { onProgress: progressOf(context) }),
  })
}

interface ReworkRequest {
  readonly name: Tool['name']
  readonly contentRef: string | undefined
  readonly write: (text: string) => Promise<string | null>
  /** Which text it is, for the model. */
  readonly label: string
  /** Opens the answer: "Translated to French". */
  readonly done: string
  /** Opens the answer after a failure, or where the model wrote nothing. */
  readonly failing: string
  readonly nothing?: string
}

/** Finds the text, has it reworked and keeps what comes of it. */
const reworkText = async (context: ToolContext, request: ReworkRequest): Promise<ToolAnswer> => {
  const { name, contentRef: reference, write, label, done, failing, nothing = failing } = request
  const input = await findInput(context, reference, { name, takesDocument: true })
  if ('status' in input) return input
  const { text } = input
  if (!text.trim()) return failed('Error: No text stored. Use an OBSERVE tool to get text first.')
  if (text.length > TRANSFORM_MAX_INPUT_CHARS)
    return failed(
      `Error: Input is too large to process (>${TRANSFORM_MAX_INPUT_CHARS} characters). Please select a smaller portion of text.`,
    )
  try {
    const written = await write(text)
    if (!written?.trim()) return failed(`${nothing}.`)
    const saved = savedContentOf(context)
    return describeTransformResult(
      done,
      saved.registerContent(context, { kind: 'generated', label, text: written }),
    )
  } catch (error) {
    const message = messageOf(error)
    logger.error(`${failing}:`, message)
    return failed(`${failing}: ${message}`)
  }
}

export const summarizeText = defineTool({
  name: 'summarize_text',
  input: z.object({
    instruction: z.string().optional(),
    contentRef,
    mode: z.string().optional().describe('condense (default), or rewrite to keep the length'),
  }),
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ instruction = 'summarize', contentRef: reference, mode = 'condense' }, context) => {
    if (!instruction.trim()) return failed('Error: Instruction cannot be empty.')
    const systemPrompt = `${EDITING_PROMPT}\n\nInstruction:\n${instruction}`
    const about = contentPreview(instruction, 60)
    const failing = 'Failed to transform text'
    return mode === 'condense'
      ? reworkText(context, {
          name: 'summarize_text',
          contentRef: reference,
          write: (text) => summarize(context, { text, systemPrompt, task: 'summarize' }),
          label: `Summary: ${about}`,
          done: 'Summarized',
          failing,
          nothing: 'Failed to summarize text',
        })
      : reworkText(context, {
          name: 'summarize_text',
          contentRef: reference,
          write: (text) => transform(context, { text, systemPrompt, task: 'rewrite' }),
          label: `Rewrite: ${about}`,
          done: 'Transformed',
          failing,
        })
  },
})

export const translateText = defineTool({
  name: 'translate_text',
  input: z.object({
    targetLanguage: z.string(),
    sourceLanguage: z.string().optional(),
    contentRef,
  }),
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ targetLanguage: target, sourceLanguage = '', contentRef: reference }, context) => {
    if (!target.trim()) return failed('Error: Target language cannot be empty.')
    const from = sourceLanguage.trim() && ` from ${sourceLanguage.trim()}`
    const systemPrompt = `You are an expert translator. Translate the provided text${from} to ${target} while maintaining the original meaning. Provide only the translated text, without explanations.`
    return reworkText(context, {
      name: 'translate_text',
      contentRef: reference,
      write: (text) => transform(context, { text, systemPrompt, task: 'translate' }),
      label: `Translation (${target})`,
      done: `Translated to ${target}`,
      failing: 'Failed to translate text',
    })
  },
})

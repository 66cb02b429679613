import { z } from 'zod'
import { countTokens, getGeneratePromptBudget } from '#main/model-client'
import { createLogger } from '#main/node'
import { stripEncodedContent } from '#shared/accessibility'
import { firstCharacters } from '#shared/lib'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import {
  combineContentItems,
  contentPreview,
  contentRef,
  describeTransformResult,
  referenceLossNote,
  savedContentOf,
} from '../content/index.ts'
import { defineTool, failed, harmless, nothing, type ToolContext } from '../tools/index.ts'
import { findInput, type TextInput } from './find-input.ts'

const logger = createLogger('[DesktopToolsService]')

const WRITING_PROMPT = [
  "You are a creative and helpful writing assistant. Generate high-quality text based on the user's prompt. Be creative, engaging, and appropriate to the request.",
  'When the reference text lists sources with URLs, reproduce those URLs exactly as written. Never write a placeholder such as "[Insert link here]", "[Website would go here]", or "[TODO]" — if a link or fact is not in the reference text, leave it out and write around it instead.',
  'When the prompt asks for an email that will be drafted or sent, output exactly one final, ready-to-send email body. Do not include Markdown, a subject line, labels such as "Email:", explanations, drafting guidance, or multiple alternatives. Output only the body text that belongs in the email.',
].join('\n\n')
const REFERENCE_OPENING = '\n\nReference Text:\n'
const TRUNCATION_NOTICE = '\n\n[Note: Reference text was truncated to fit token limits]'

/** Nothing longer is even counted. In no language do so many characters make fewer tokens than any model takes. */
const GENERATE_PROMPT_MAX_CHARS = 60_000
/** Several sources are cut by an estimate, which may be wrong by so much. */
const ESTIMATE_SHARE = 0.9
/** The cut text may have more tokens for its length than the whole. */
const CUT_MARGIN = 1.05
const MOST_CUTS = 4

/** Several sources are cut alike, so that each keeps its beginning. */
const cutInput = ({ text, items }: TextInput, length: number): string => {
  if (text.length <= length) return text
  const combined = items.length > 1 ? stripEncodedContent(combineContentItems(items, length)) : ''
  return combined && combined.length <= length ? combined : firstCharacters(text, Math.max(0, length))
}

interface Prompt {
  readonly text: string
  /** How much of the reference is in it, in characters. */
  readonly kept: number
}

/** The whole request, with as much of the reference as the model can read. Null when even the wish is too long. */
const fitPrompt = async (
  { generationModel: model }: ToolContext,
  wish: string,
  input: TextInput,
): Promise<Prompt | null> => {
  const budget = getGeneratePromptBudget(model)
  const opening = `${WRITING_PROMPT}\n\nUser: ${wish}`
  const around = opening.length + REFERENCE_OPENING.length + TRUNCATION_NOTICE.length
  let most = GENERATE_PROMPT_MAX_CHARS - around
  if (input.items.length > 1)
    most = Math.min(most, Math.floor(budget * AVG_CHARS_PER_TOKEN * ESTIMATE_SHARE) - around)
  for (let cuts = 0; cuts < MOST_CUTS && most > 0 && input.text; cuts++) {
    const reference = cutInput(input, most)
    const notice = reference.length < input.text.length ? TRUNCATION_NOTICE : ''
    const text = `${opening}${REFERENCE_OPENING}${reference}${notice}`
    const tokens = await countTokens(model, text)
    if (tokens <= budget) return { text, kept: reference.length }
    most = reference.length - Math.ceil((tokens - budget) * (text.length / tokens) * CUT_MARGIN)
  }
  const isShort = opening.length <= GENERATE_PROMPT_MAX_CHARS && (await countTokens(model, opening)) <= budget
  return isShort ? { text: opening, kept: 0 } : null
}

export const generateText = defineTool({
  name: 'generate_text',
  input: z.object({ prompt: z.string(), contentRef }),
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ prompt, contentRef: reference }, context) => {
    if (!prompt.trim()) return failed('Error: Prompt cannot be empty.')
    const input = await findInput(context, reference, { name: 'generate_text', takesDocument: false })
    if ('status' in input) return input
    const request = await fitPrompt(context, prompt, input)
    if (!request)
      return failed('ERROR: The prompt exceeds the token limit for generation. Please shorten your prompt.')
    let text: string
    try {
      ;({ text } = await context.generationModel.generate({ prompt: request.text, callbacks: {} }))
    } catch (error) {
      logger.error('Error during generation:', error)
      return failed('Error while generating text: AI model is not available.')
    }
    if (!text.trim()) return failed('Failed to generate text.')
    const item = savedContentOf(context).registerContent(context, {
      kind: 'generated',
      label: `Generated: ${contentPreview(prompt, 60)}`,
      text,
    })
    const { length } = input.text
    return describeTransformResult(
      'Generated',
      item,
      referenceLossNote(request.kept < length, length, request.kept),
    )
  },
})

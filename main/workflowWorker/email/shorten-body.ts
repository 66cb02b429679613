import {
  clampSummarizeOutput,
  countTokens,
  type GenerationClient,
  getSummarizeInputBudget,
  SUMMARIZE_MAX_INPUT_TOKENS,
} from '#main/model-client'
import { createLogger } from '#main/node'
import { mailtoEncodedLength, stripMarkdownForPlainText } from '#shared/email'
import { messageOf } from '#shared/lib'
import { MAX_MAILTO_BODY_ENCODED_CHARS as LIMIT } from '#shared/limits'
import { MAX_NEW_TOKENS } from '#shared/models'

const logger = createLogger('[DesktopToolsService]')

/** How much of the room each attempt asks for: models write more than they are told to. */
const SHARES = [0.9, 0.675]
/** Addresses and signs in the shorter text may take more room than in the whole. */
const ENCODING_MARGIN = 0.02
const TOKEN_MARGIN = 1.25
const LEAST_TOKENS = 64

const shorteningPrompt = (reduction: number): string =>
  `Reduce the length of this content by ${reduction}%. The result must remain a complete, sendable email and keep the greeting, the sign-off, the tone, and every key point. Reproduce every URL and email address character for character — never shorten, reformat, or wrap one. Do NOT include preamble or explanation.`

/** Has the model shorten a letter until it fits into a link. Fails with a text that tells what to do instead. */
export const fitBodyToMailtoLimit = async (model: GenerationClient, body: string): Promise<string> => {
  const whole = mailtoEncodedLength(body)
  if (whole <= LIMIT) return body
  const unavailable = (error: unknown): never => {
    logger.error('draft_email could not shorten the body:', messageOf(error))
    throw new Error(
      `The email body is too long for a mailto draft (${whole} encoded characters; limit ${LIMIT}) and the AI model is not available to shorten it. Do NOT retry — tell the user the content is too long to draft as an email.`,
    )
  }
  if ((await countTokens(model, body)) > getSummarizeInputBudget(model, SUMMARIZE_MAX_INPUT_TOKENS))
    throw new Error(
      `The email body is far too long to shorten automatically (${body.length} characters). Summarize the source down to a short email first with summarize_text (mode: "condense"), then call draft_email once with that result. Do not call draft_email again with this content.`,
    )
  let text = body
  for (const [index, share] of SHARES.entries()) {
    const charsThatFit = LIMIT / (mailtoEncodedLength(text) / text.length + ENCODING_MARGIN)
    const target = Math.floor(charsThatFit * share)
    const systemPrompt = shorteningPrompt(Math.max(10, Math.round(100 * (1 - target / text.length))))
    const tokensThatFit = charsThatFit * ((await countTokens(model, text)) / text.length)
    const maxNewTokens = Math.min(
      clampSummarizeOutput(model, text.length, systemPrompt.length, MAX_NEW_TOKENS),
      Math.max(LEAST_TOKENS, Math.ceil(tokensThatFit * TOKEN_MARGIN)),
    )
    const request = { prompt: text, systemPrompt, genConfig: { maxNewTokens }, callbacks: {} }
    const { text: answer, stats } = await model.generate(request).catch(unavailable)
    const shorter = stripMarkdownForPlainText(answer)
    // An answer that reached its longest length has lost its end, and with it perhaps the name below the letter.
    const isWhole = (stats?.generatedTokens ?? 0) < maxNewTokens
    if (isWhole && shorter && shorter.length < text.length) text = shorter
    const encoded = mailtoEncodedLength(text)
    logger.info(
      `draft_email shorten attempt ${index + 1}/2: target=${target} raw=${text.length} encoded=${encoded}/${LIMIT}`,
    )
    if (encoded <= LIMIT) return text
  }
  throw new Error(
    `Could not shorten the email body to fit the mailto limit (${LIMIT} encoded characters) after 2 attempts. Do NOT call draft_email or summarize_text again for this content — tell the user the email is too long to draft in their mail client, and offer to save it to a file with write_user_file instead.`,
  )
}

import type { GenerationClient } from '#main/model-client'
import { createLogger } from '#main/node'
import { stripMarkdownForPlainText } from '#shared/email'
import { fileNameFromPath } from '#shared/files'
import { firstCharacters } from '#shared/lib'

const logger = createLogger('[DesktopToolsService]')

const SUBJECT_PROMPT =
  'Write the subject line for this email: at most eight words, no quotes, no "Subject:" label. Reply with the subject line only.'
const READ_CHARS = 2000
const MAX_TOKENS = 32
const LONGEST_SUBJECT = 120
const LONGEST_SENTENCE = 60

/** What the files are called, or how the letter begins. */
const plainSubject = (body: string, attachments: readonly string[]): string => {
  const names = attachments.map((path) =>
    fileNameFromPath(path)
      .replace(/(?<=.)\.[^.]*$/, '')
      .replace(/[_-]+/g, ' '),
  )
  const [sentence = ''] = body.split(/(?<=[.!?])\s|\n/, 1)
  return names.length > 0 ? names.join(', ') : firstCharacters(sentence.trim(), LONGEST_SENTENCE)
}

/** Some models label and quote what they were asked for. */
const readSubject = (answer: string): string => {
  const lines = stripMarkdownForPlainText(answer).split('\n')
  const line = lines.find((text) => text.trim())?.trim() ?? ''
  return line
    .replace(/^subject:\s*/i, '')
    .replace(/^["'“‘]+/, '')
    .replace(/["'”’]+$/, '')
    .trim()
}

/** Never fails: a letter without a good subject is still a letter. */
export const writeEmailSubject = async (
  model: GenerationClient,
  body: string,
  attachments: readonly string[],
): Promise<string> => {
  try {
    const { text } = await model.generate({
      systemPrompt: SUBJECT_PROMPT,
      prompt: firstCharacters(body, READ_CHARS),
      genConfig: { maxNewTokens: MAX_TOKENS },
      callbacks: {},
    })
    const subject = readSubject(text)
    if (subject && subject.length <= LONGEST_SUBJECT) return subject
  } catch (error) {
    logger.warn('draft_email could not write a subject line:', error)
  }
  return plainSubject(body, attachments)
}

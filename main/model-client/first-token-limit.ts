import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import {
  type ChatMessage,
  contentTextWithoutImages,
  countImageBlocks,
  IMAGE_INPUT_TOKEN_COST,
} from '#shared/text-tasks'

const LEAST_MS = 90_000
const MOST_MS = 360_000
const MS_PER_TOKEN = 40

const estimateTokens = ({ content }: ChatMessage): number =>
  Math.ceil(contentTextWithoutImages(content).length / AVG_CHARS_PER_TOKEN) +
  countImageBlocks(content) * IMAGE_INPUT_TOKEN_COST

/** How long the server may read before it writes its first word. */
export const firstTokenLimitMs = (messages: readonly ChatMessage[], leastMs = LEAST_MS): number => {
  const tokens = messages.reduce((sum, message) => sum + estimateTokens(message), 0)
  return Math.min(MOST_MS, Math.max(leastMs, tokens * MS_PER_TOKEN))
}

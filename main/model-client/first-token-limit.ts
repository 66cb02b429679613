import type { ChatMessage } from '#shared/text-tasks'
import { estimateContentTokens } from './budgets.ts'

const LEAST_MS = 90_000
const MOST_MS = 360_000
const MS_PER_TOKEN = 40

/** How long the server may read before it writes its first word. */
export const firstTokenLimitMs = (messages: readonly ChatMessage[], leastMs = LEAST_MS): number => {
  const tokens = messages.reduce((sum, { content }) => sum + estimateContentTokens(content), 0)
  return Math.min(MOST_MS, Math.max(leastMs, tokens * MS_PER_TOKEN))
}

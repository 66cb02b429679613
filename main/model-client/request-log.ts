import { createLogger } from '#main/node'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import type { GenerationResult, GenerationStats } from './records.ts'

const logger = createLogger('[chunkedGeneration]')

/** A shorter prompt isn't worth a warning when the server has to read it again. */
const NOTABLE_TOKENS = 512

/** How much of the prompt the server still knew. */
export const cachedPercent = ({ cachedTokens, promptTokens }: GenerationStats): number =>
  promptTokens > 0 ? Math.round((cachedTokens / promptTokens) * 100) : 0

/**
 * Notes what a request for a part of a long text took. All but the first share their instructions with the one
 * before, which the server should still know.
 */
export const logRequest = (
  label: string,
  { text, timeMs, stats }: GenerationResult,
  sharedSystemPrompt = '',
): void => {
  if (!stats) {
    logger.info(`${label}: ${timeMs}ms, out=${text.length} chars (no server timings)`)
    return
  }
  const { promptTokens, cachedTokens, prefillMs, genMs, generatedTokens } = stats
  logger.info(
    `${label}: wall=${timeMs}ms prefill=${prefillMs}ms gen=${genMs}ms prompt=${promptTokens}tok ` +
      `(cached=${cachedTokens} ~${cachedPercent(stats)}%) out=${generatedTokens}tok/${text.length} chars`,
  )
  const systemTokens = Math.ceil(sharedSystemPrompt.length / AVG_CHARS_PER_TOKEN)
  if (systemTokens >= NOTABLE_TOKENS && cachedTokens < systemTokens / 2)
    logger.warn(
      `${label}: KV cache thrash — expected ~${systemTokens}tok shared system-prompt prefix cached but only ` +
        `${cachedTokens}tok reused. The slot cache was evicted between requests (another request ran on the ` +
        `shared slot); this chunk paid a full ${prefillMs}ms re-prefill.`,
    )
}

import { createLogger } from '#main/node'
import type { DictationRewriteResult } from '#main/speech/rewrite'
import type { HoldDictationTimings } from '#shared/speech'
import type { HoldDictationSession } from './hold-dictation-session.ts'

/** What helps to find out why a dictation was slow, or empty. Nothing that was said stands there. */

const holdLogger = createLogger('[HoldToDictate]:')
const rewriteLogger = createLogger('[DictationRewrite]:')

export const logRewrite = (
  kind: 'hold' | 'streaming',
  { words, target, code, parts = 1, rewritten, skipped, rewriteMs }: DictationRewriteResult,
): void => {
  const place = `"${target ?? 'unknown app'}" (${code ? 'code' : 'prose'}${parts > 1 ? `, ${parts} parts` : ''})`
  const outcome = rewritten ? `rewritten in ${rewriteMs}ms` : `skipped (${skipped}) after ${rewriteMs}ms`
  rewriteLogger.debug(`${kind} ${words} words in ${place} — ${outcome}`)
}

export const logTimings = (
  { id, sound, diagnostics }: Pick<HoldDictationSession, 'id' | 'sound' | 'diagnostics'>,
  {
    words,
    speechSeconds,
    transcribeMs,
    rewriteMs,
    latencyMs,
    rewritten,
    rewriteSkipped,
  }: HoldDictationTimings,
): void => {
  const rewrite = rewritten ? `+${rewriteMs}ms` : rewriteSkipped && `skipped (${rewriteSkipped})`
  holdLogger.debug(
    `${id} ${words} words from ${speechSeconds}s of speech — transcript ${transcribeMs}ms after release` +
      `${rewrite ? `, AI rewrite ${rewrite}` : ''}, typing starts ${latencyMs}ms after release`,
  )
  if (sound.seconds > 0)
    holdLogger.debug(`${id} ${sound.describe()}${diagnostics ? ` | mic ${diagnostics}` : ''}`)
}

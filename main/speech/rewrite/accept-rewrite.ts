import { wordsIn } from '#shared/lib'
import { UNSPACED_SCRIPT } from '#shared/speech'
import { NO_CONTENT } from './prompt.ts'
import type { DictationContext } from './records.ts'
import { isCodeTarget, isSingleLineTarget } from './targets.ts'

/** Shorter words stand in every text. */
const LEAST_WORD_LENGTH = 3
/** How long a reply may be beside the dictation. */
const LEAST_LENGTH_RATIO = 0.2
const MOST_LENGTH_RATIO = 4
/** Of the dictation's words in the reply, and of the reply's in the dictation. */
const LEAST_KEPT_WORDS = 0.3
const LEAST_KNOWN_WORDS = 0.35

const CODE_PREFIX_LENGTH = 4
const LEAST_CODE_PREFIXES = 3
const LEAST_KEPT_CODE_PREFIXES = 0.1
/** A spoken sentence can stand for many lines of code. */
const mostCodeLength = (dictated: number): number => 12 * dictated + 400

const unspacedRuns = new RegExp(`${UNSPACED_SCRIPT.source}+`, 'g')
const preface = /^(?:here['’]s|here is|sure|rewritten)\b/i
const quotes = ['"', '“', '”']

/** What two texts have in common if one was made from the other. */
const rewriteTokens = (text: string, splitsIdentifiers = false): string[] => {
  const spaced = splitsIdentifiers
    ? text.replace(/([\p{Ll}\p{N}])(?=\p{Lu})/gu, '$1 ').replace(/[_$]+/g, ' ')
    : text
  const lowered = spaced.toLowerCase()
  const pairs = (lowered.match(unspacedRuns) ?? []).flatMap((run) =>
    Array.from({ length: run.length - 1 }, (_, at) => run.slice(at, at + 2)),
  )
  return [...wordsIn(lowered).filter(({ length }) => length >= LEAST_WORD_LENGTH), ...pairs]
}

const shareIn = (tokens: readonly string[], others: ReadonlySet<string>): number =>
  tokens.filter((token) => others.has(token)).length / tokens.length

const withoutWrapping = (reply: string, part: string): string => {
  const [firstLine = ''] = reply.split('\n', 1)
  const dictated = new Set(rewriteTokens(part))
  const isPreface =
    preface.test(reply) &&
    firstLine.trimEnd().endsWith(':') &&
    // Whoever dictated such a line wants to keep it.
    rewriteTokens(firstLine).some((token) => !dictated.has(token))
  const text = isPreface ? reply.slice(firstLine.length).replace(/^[\r\n]+/, '') : reply
  const quoted = /^"""([\s\S]*)"""$/.exec(text)?.[1]?.trim() ?? text
  return /^```[^\n`]*\n((?:(?!```)[\s\S])*?)\n?```$/.exec(quoted)?.[1] ?? quoted
}

const acceptCode = (reply: string, part: string): string | null => {
  const code = reply.trimEnd()
  if (!code || code === NO_CONTENT || code.length > mostCodeLength(part.length)) return null
  const prefixesOf = (text: string) =>
    new Set(rewriteTokens(text, true).map((token) => token.slice(0, CODE_PREFIX_LENGTH)))
  const dictated = prefixesOf(part)
  const isDrifted =
    dictated.size >= LEAST_CODE_PREFIXES &&
    shareIn([...dictated], prefixesOf(code)) < LEAST_KEPT_CODE_PREFIXES
  return isDrifted ? null : code
}

const hasDrifted = (reply: string, part: string): boolean => {
  const ratio = reply.length / Math.max(1, part.length)
  if (ratio < LEAST_LENGTH_RATIO || ratio > MOST_LENGTH_RATIO) return true
  const dictated = new Set(rewriteTokens(part))
  const written = rewriteTokens(reply)
  if (dictated.size === 0 || written.length === 0) return false
  return (
    shareIn([...dictated], new Set(written)) < LEAST_KEPT_WORDS ||
    shareIn(written, dictated) < LEAST_KNOWN_WORDS
  )
}

const withoutMarkdown = (text: string): string =>
  text
    .replace(/\*\*(\S(?:[^\n]*?\S)?)\*\*/g, '$1')
    .replace(/^#{1,6}[^\S\n]+/gm, '')
    .replace(/^([^\S\n]*)[*•][^\S\n]+/gm, '$1- ')

/** The model's reply as it can be typed; null when it isn't what was dictated any more. */
export const acceptRewrite = (
  reply: string,
  part: string,
  context: DictationContext | null | undefined,
): string | null => {
  const dictated = part.trim()
  const unwrapped = withoutWrapping(reply.trim(), dictated)
  if (isCodeTarget(context)) return acceptCode(unwrapped, dictated)
  const isQuoted =
    unwrapped.length > 1 &&
    [unwrapped.slice(0, 1), unwrapped.slice(-1)].every((end) => quotes.includes(end)) &&
    !quotes.includes(dictated.slice(0, 1))
  const text = isQuoted ? unwrapped.slice(1, -1).trim() : unwrapped.trim()
  if (!text || hasDrifted(text, dictated)) return null
  const plain = withoutMarkdown(text)
  return isSingleLineTarget(context) ? plain.replace(/\s*\n\s*/g, ' ') : plain
}

import type { TaughtStep } from './taught-session.ts'

const MOST_NAMES = 10
/** A field that asks for the name of a file. */
const fileField = /\b(?:file ?name|save ?as|open|path)\b/i
/** No system has longer names, and a long text without blanks would take for ever to search. */
const fileName = /[^\s"'/\\:*?<>|]{1,255}\.[a-z][a-z0-9]{0,7}\b/gi

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

const namesIn = ({ toolName, toolArgs = {} }: TaughtStep): readonly string[] => {
  if (toolName === 'click') return textOf(toolArgs.target).match(fileName) ?? []
  if (toolName !== 'type') return []
  const text = textOf(toolArgs.text).trim()
  if (text && fileField.test(textOf(toolArgs.into))) return [text]
  return text.match(fileName) ?? []
}

/** The files that the steps speak of, each once, in their order. */
export const collectFileMentions = (steps: readonly TaughtStep[]): readonly string[] => {
  const names = new Set<string>()
  for (const step of steps) {
    for (const name of namesIn(step)) names.add(name)
    if (names.size >= MOST_NAMES) break
  }
  return [...names].slice(0, MOST_NAMES)
}

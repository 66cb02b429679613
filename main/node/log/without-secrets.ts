import { homedir } from 'node:os'

/** Paths below the home folder name the person who uses the computer. */
const withoutHome = (text: string): string => text.replaceAll(homedir(), '~')

/** What people sign in with, and how it stands in the messages of libraries. */
const secrets: readonly (readonly [RegExp, string])[] = [
  // Queries hold codes, tokens and what people search for.
  [/(\b[a-z][a-z\d+.-]*:\/\/[^\s?#"'<>]*)[?#][^\s"'<>]*/gi, '$1?…'],
  [/(\b[a-z][a-z\d+.-]*:\/\/)[^\s/@"'<>]+@/gi, '$1…@'],
  [/\b(Bearer|Basic)\s+[\w.~+/=-]+/gi, '$1 …'],
  [/\beyJ[\w-]+\.[\w-]+(?:\.[\w-]*)*/g, '…'],
  [
    /(["']?[\w-]*(?:token|secret|password|api[-_]?key|authorization|cookie)["']?\s*[:=]\s*)(?:"[^"]*"|'[^']*'|[^\s,;}\]]+)/gi,
    '$1…',
  ],
]

/** A text for a file that people may hand on to others. */
export const withoutSecrets = (text: string): string =>
  secrets.reduce((rest, [secret, instead]) => rest.replaceAll(secret, instead), withoutHome(text))

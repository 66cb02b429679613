/** The lines at the beginning of a Markdown file that tell about it. */
import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { parse } from 'yaml'
import { isRecord } from '#shared/lib'

/** In bytes. Nobody writes as much by hand, but a small archive can hold hundreds of megabytes of it. */
const LARGEST_FILE = 1_048_576
/** Front matter of some megabytes would hold the application for many seconds. */
const LONGEST_FRONT_MATTER = 65_536

/** Reads a file of somebody's package. */
export const readMarkdownFile = async (path: string): Promise<string> => {
  if ((await stat(path)).size > LARGEST_FILE) throw new Error(`${basename(path)} is too large.`)
  return readFile(path, 'utf8')
}

/** Splits a file into its front matter and what follows. Without a whole frame all of it is the body. */
export const splitFrontMatter = (text: string): { yaml: string; body: string } => {
  const opening = /^---\r?\n/.exec(text)?.[0]
  if (!opening) return { yaml: '', body: text }
  const closing = /\r?\n---/g
  closing.lastIndex = opening.length
  const found = closing.exec(text)
  if (!found) return { yaml: '', body: text }
  const yaml = text.slice(opening.length, found.index)
  if (yaml.length > LONGEST_FRONT_MATTER) throw new Error('Its front matter is too long.')
  return { yaml, body: text.slice(found.index + found[0].length).replace(/^\r?\n?/, '') }
}

/** Reads front matter that may come from anywhere. Fails when it isn't written as it should be. */
export const parseFrontMatter = (yaml: string): Readonly<Record<string, unknown>> => {
  // Repeated references could make a short text endless.
  const read: unknown = parse(yaml, { maxAliasCount: 100, logLevel: 'error' })
  return isRecord(read) ? read : {}
}

import { stat } from 'node:fs/promises'
import { isAbsolute } from 'node:path'
import type { ClipboardContext } from '#shared/workflow'
import { resolveUserPath } from './user-path.ts'

interface ClipboardParts {
  readonly clipboard: { readText(): Promise<string> }
  readonly files: { readClipboardFilePaths(): Promise<readonly string[]> }
}

type Paths = Extract<ClipboardContext, { kind: 'paths' }>['paths']

const existingPaths = async (paths: readonly string[]): Promise<Paths> => {
  const found = await Promise.all(
    paths.map(async (path) => {
      const entry = await stat(path).catch(() => null)
      return entry ? [{ path, isDirectory: entry.isDirectory() }] : []
    }),
  )
  return found.flat()
}

const looksLikePath = (line: string) => isAbsolute(line) || /^~[/\\]/.test(line)

/** Copied files, also when only their paths were copied as a text; else the text. */
export const classifyClipboardContext = async ({
  clipboard,
  files,
}: ClipboardParts): Promise<ClipboardContext> => {
  const copied = await existingPaths(await files.readClipboardFilePaths())
  if (copied.length > 0) return { kind: 'paths', paths: copied }
  const text = (await clipboard.readText()).trim()
  if (!text) return { kind: 'empty' }
  const lines = text
    .split(/\r?\n/)
    .map((line) => line.trim().replace(/^["']/, '').replace(/["']$/, '').trim())
    .filter((line) => line)
  if (!lines.every(looksLikePath)) return { kind: 'text', text }
  const paths = await existingPaths(lines.map((line) => resolveUserPath(line)))
  return paths.length === lines.length ? { kind: 'paths', paths } : { kind: 'text', text }
}

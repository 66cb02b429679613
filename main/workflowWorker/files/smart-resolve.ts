import type { Dirent } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { basename, dirname, join, relative, sep } from 'node:path'
import { pickBestNameMatch } from '#shared/path-scope'
import { failed, type ToolFailure } from '../tools/index.ts'
import { statSafe, type UserFiles } from './access/index.ts'

type EntryKind = 'file' | 'directory'

interface ResolvedPath {
  readonly path: string
  readonly exists: boolean
  /** Some part of the path is written otherwise than the model gave it. */
  readonly usedFuzzy: boolean
  /** Paths that may have been meant when there is no such file, best first. */
  readonly suggestions: readonly string[]
}

interface ResolveOptions {
  readonly kind: EntryKind
  /** For whoever changes a file: only capitals may differ, or the wrong file would be changed. */
  readonly isExact?: boolean
}

/** No name on a disk is longer. */
const MAX_NAME_LENGTH = 255

const exact = (path: string): ResolvedPath => ({ path, exists: true, usedFuzzy: false, suggestions: [] })
const missing = (path: string, usedFuzzy = false, suggestions: readonly string[] = []): ResolvedPath => ({
  path,
  exists: false,
  usedFuzzy,
  suggestions,
})

const comparable = (name: string): string => name.normalize('NFC').toLowerCase()

const canBe = (entry: Dirent, kind: EntryKind): boolean =>
  entry.isSymbolicLink() || (kind === 'file' ? entry.isFile() : entry.isDirectory())

const nearestExisting = async (path: string): Promise<string> =>
  dirname(path) === path || (await statSafe(path)) ? path : nearestExisting(dirname(path))

/** The file or folder that a path of the model means, also when it is slightly wrong. */
export const smartResolve = async (
  files: UserFiles,
  given: string | undefined,
  options: ResolveOptions,
): Promise<ResolvedPath> => {
  const path = files.paths.resolvePath(given, files.scope)
  // Nothing outside is looked at, since even a suggestion would tell what there is.
  await files.assertAllowed(path, 'read')
  if (await statSafe(path)) return exact(path)
  if (!files.paths.isExplicitFilePath(given)) {
    const newFile = files.paths.resolveNewFilePath(given, files.scope)
    if ((await statSafe(newFile)) && !files.isPrivate(newFile)) return exact(newFile)
  }
  const start = await nearestExisting(path)
  if (!(await statSafe(start))?.isDirectory()) return missing(path)
  return followNames(files, path, start, options)
}

const followNames = async (
  files: UserFiles,
  path: string,
  start: string,
  { kind, isExact = false }: ResolveOptions,
): Promise<ResolvedPath> => {
  const parts = relative(start, path).split(sep)
  let current = start
  let usedFuzzy = false
  for (const [index, part] of parts.entries()) {
    const entries = await readdir(current, { withFileTypes: true }).catch(() => [])
    const visible = entries.filter(({ name }) => !files.isPrivate(join(current, name)))
    const same = visible.find(({ name }) => comparable(name) === comparable(part))
    if (same) {
      usedFuzzy ||= same.name !== part
      current = join(current, same.name)
      continue
    }
    if (part.length > MAX_NAME_LENGTH) return missing(path, usedFuzzy)
    const wanted = index === parts.length - 1 ? kind : 'directory'
    const names = visible.filter((entry) => canBe(entry, wanted)).map(({ name }) => name)
    const { match, suggestions } = pickBestNameMatch(part, names)
    if (match === null || isExact) {
      const folder = current
      return missing(
        path,
        usedFuzzy,
        suggestions.map((name) => join(folder, name)),
      )
    }
    usedFuzzy = true
    current = join(current, match)
  }
  return { path: current, exists: (await statSafe(current)) !== null, usedFuzzy, suggestions: [] }
}

/** Where a file that is written lies; a bare name goes to the folder for new files. */
export const smartResolveParent = async (
  files: UserFiles,
  given: string | undefined,
): Promise<{ path: string; usedFuzzy: boolean }> => {
  if (!files.paths.isExplicitFilePath(given))
    return { path: files.paths.resolveNewFilePath(given, files.scope), usedFuzzy: false }
  const path = files.paths.resolvePath(given, files.scope)
  const folder = await smartResolve(files, dirname(path), { kind: 'directory', isExact: true })
  return { path: join(folder.path, basename(path)), usedFuzzy: folder.usedFuzzy }
}

/** Stands before an answer about another path than the one that was asked for. */
export const fuzzyNote = (asked: string, { path, usedFuzzy }: Pick<ResolvedPath, 'path' | 'usedFuzzy'>) =>
  usedFuzzy ? `Note: interpreted "${asked}" as "${path}".\n` : ''

export const notFoundMessage = (
  tool: string,
  asked: string,
  { suggestions }: Pick<ResolvedPath, 'suggestions'>,
): ToolFailure => {
  const nearby = suggestions.map((path) => `\n- ${path}`).join('')
  const advice = nearby
    ? ` Did you mean one of these?${nearby}`
    : tool === 'search_files'
      ? ''
      : ' It may be in another folder: look for it with search_files.'
  return failed(`Error (${tool}): "${asked}" was not found.${advice}`)
}

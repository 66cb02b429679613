import type { Dirent } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { realPathOf, statSafe, type UserFiles } from '../access/index.ts'
import { isGuarded } from '../reading.ts'

/** As many entries are collected for a list. */
export const MAX_DIR_ENTRIES = 200
/** As many entries are looked at to find a file. */
const MAX_WALK_FILES = 20_000
/** Made by programs for programs: searching them takes long and finds nothing that a person means. */
const SKIP_DIR_NAMES = new Set([
  'node_modules',
  'bower_components',
  '__pycache__',
  'site-packages',
  'venv',
  'AppData',
  '$RECYCLE.BIN',
  'System Volume Information',
])

const isOpened = ({ name }: Dirent): boolean => !name.startsWith('.') && !SKIP_DIR_NAMES.has(name)

/** Whether a search that began in a folder goes on into one below it. */
const isEntered = (files: UserFiles, start: string, path: string): boolean =>
  !files.isPrivate(path) && (isGuarded(files, start) || !isGuarded(files, path))

interface Listing {
  /** Paths from the listed folder, each folder before what is in it. */
  readonly entries: { readonly relative: string; readonly isDir: boolean; readonly size: number }[]
  /** How many more there are, as far as anybody looked. */
  left: number
}

/** Nothing for a folder that can't be read: those around it can. */
const readSafely = (folder: string): Promise<Dirent[]> =>
  readdir(folder, { withFileTypes: true }).catch(() => [])

export interface Walk {
  readonly files: UserFiles
  readonly signal: AbortSignal
  /** Set by a search that hasn't looked at everything. */
  isCut?: boolean
}

/** Else the model would take what wasn't found for what isn't there. */
export const cutNote = ({ isCut }: Walk): string =>
  isCut ? '\n(There was too much to look at all of it. Search in a smaller folder for the rest.)' : ''

/** Lists a folder's entries, down to a depth. */
export const listEntries = async (walk: Walk, folder: string, depth: number): Promise<Listing> => {
  const listing: Listing = { entries: [], left: 0 }
  await listLevel(walk, folder, depth, '', listing, await readdir(folder, { withFileTypes: true }))
  return listing
}

const listLevel = async (
  walk: Walk,
  folder: string,
  depth: number,
  prefix: string,
  listing: Listing,
  found: readonly Dirent[],
): Promise<void> => {
  // Links and devices aren't shown: reading them may lead anywhere.
  const entries = found
    .filter((entry) => entry.isDirectory() || entry.isFile())
    .sort((one, other) => one.name.localeCompare(other.name))
  for (const [index, entry] of entries.entries()) {
    walk.signal.throwIfAborted()
    if (listing.entries.length >= MAX_DIR_ENTRIES) {
      listing.left += entries.length - index
      return
    }
    const path = join(folder, entry.name)
    const relative = join(prefix, entry.name)
    const isDir = entry.isDirectory()
    listing.entries.push({ relative, isDir, size: isDir ? 0 : ((await statSafe(path))?.size ?? 0) })
    if (isDir && depth > 1 && isOpened(entry) && isEntered(walk.files, folder, path))
      await listLevel(walk, path, depth - 1, relative, listing, await readSafely(path))
  }
}

/** Files and folders below a folder, those nearest to it first. */
export async function* searchDirectory(
  walk: Walk,
  folder: string,
  depth: number,
): AsyncGenerator<{ path: string; name: string; isDir: boolean }> {
  const { files, signal } = walk
  // Whatever is private is known by where it really lies.
  let level = [await realPathOf(folder)]
  let seen = 0
  for (let down = 0; down < depth && level.length > 0; down++) {
    const next: string[] = []
    for (const current of level) {
      signal.throwIfAborted()
      // A failure with the folder itself is one of the search.
      const entries = down === 0 ? await readdir(current, { withFileTypes: true }) : await readSafely(current)
      for (const entry of entries) {
        const path = join(current, entry.name)
        const isDir = entry.isDirectory()
        if ((!isDir && !entry.isFile()) || files.isPrivate(path)) continue
        if (++seen > MAX_WALK_FILES) {
          walk.isCut = true
          return
        }
        yield { path, name: entry.name, isDir }
        if (isDir && isOpened(entry) && isEntered(files, folder, path)) next.push(path)
      }
    }
    level = next
  }
}

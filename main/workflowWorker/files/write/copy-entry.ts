import { randomUUID } from 'node:crypto'
import { lstat, mkdir, readdir, rename, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { ToolContext } from '../../tools/index.ts'
import { copyTree } from './copy-tree.ts'

/** The entry itself, also when it is a link to nothing. */
export const entryAt = (path: string) => lstat(path).catch(() => null)

interface CopyOptions {
  /** Whether files that are there are replaced, and folders take in the content of others. */
  readonly overwrite: boolean
  readonly preserveTimestamps?: boolean
  readonly filter?: (source: string) => boolean
  /** Is called for each file right before its place is taken. */
  readonly keepOld: (path: string) => Promise<void>
  readonly noteUnfinished: ToolContext['noteUnfinished']
}

/**
 * Copies a file or a folder. Until the copy is whole it stands under another name: when the disk is full or
 * somebody stops it, what was there before is still there.
 */
export const copyEntry = async (
  source: string,
  target: string,
  options: CopyOptions,
  isPart = false,
): Promise<void> => {
  const { overwrite, filter = () => true, preserveTimestamps = false, keepOld, noteUnfinished } = options
  const [entry, old] = await Promise.all([lstat(source), entryAt(target)])
  if (entry.isDirectory() && old && overwrite) {
    if (!old.isDirectory()) throw new Error(`"${target}" is a file, and a folder can't take its place.`)
    for (const name of await readdir(source)) {
      const inside = join(source, name)
      if (filter(inside)) await copyEntry(inside, join(target, name), options, true)
    }
    return
  }
  const temporary = join(dirname(target), `.${randomUUID()}.tmp`)
  noteUnfinished(temporary, true)
  try {
    await mkdir(dirname(target), { recursive: true })
    // A link in a folder leads to its neighbour in the copy; one that is copied alone, to what it led to before.
    const verbatimSymlinks = isPart || entry.isDirectory()
    await copyTree(source, temporary, { preserveTimestamps, verbatimSymlinks, filter })
    const isTaken = (await entryAt(target)) !== null
    if (!overwrite && isTaken) throw new Error(`"${target}" was created by somebody else meanwhile.`)
    if (isTaken) await keepOld(target)
    await rename(temporary, target)
  } finally {
    await rm(temporary, { recursive: true, force: true }).catch(() => {})
    noteUnfinished(temporary, false)
  }
}

import { mkdir, rename, rm } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { z } from 'zod'
import { flag } from '../../tools/index.ts'
import { realEntryOf, statSafe, type UserFiles } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { copyEntry, entryAt } from './copy-entry.ts'

const missing = (path: string): string =>
  `Error: "${path}" does not exist. Use list_directory to see what does.`

/**
 * The paths as they are written: whoever approved the call has read just these. Into a folder that exists
 * something goes under its own name.
 */
const sourceAndTarget = async (files: UserFiles, from: string, to: string) => {
  const source = files.paths.resolvePath(from, files.scope)
  const given = files.paths.resolvePath(to, files.scope)
  const isSame = files.paths.isPathInside(given, source) && files.paths.isPathInside(source, given)
  const goesInto = /[\\/]$/.test(to.trim()) || (!isSame && (await statSafe(given))?.isDirectory())
  return { source, target: goesInto ? join(given, basename(source)) : given }
}

const intoItself = (files: UserFiles, source: string, target: string): string | null =>
  source !== target && files.paths.isPathInside(target, source)
    ? `Error: "${target}" lies inside "${source}" itself.`
    : null

const places = {
  source: z.string(),
  destination: z.string().describe('New path, or the folder to put it into'),
}

export const createDirectory = defineFileTool({
  name: 'create_directory',
  input: z.object({ dirPath: z.string() }),
  run: async ({ dirPath }, files, { notes }) => {
    const path = files.paths.resolveNewFilePath(dirPath, files.scope)
    await files.assertAllowed(path, 'write')
    const status = await statSafe(path)
    if (status) return `"${path}" exists already${status.isDirectory() ? '' : ', and is a file'}.`
    await mkdir(path, { recursive: true })
    notes.producedFilePath = path
    notes.producedIsDirectory = true
    return `Created directory "${path}".`
  },
})

export const copyPath = defineFileTool({
  name: 'copy_path',
  input: z.object({ ...places, overwrite: flag() }),
  run: async ({ source: from, destination, overwrite = false }, files, { notes, signal }) => {
    const { source, target } = await sourceAndTarget(files, from, destination)
    await files.assertAllowed(source, 'read')
    await files.assertAllowed(target, 'write')
    const status = await statSafe(source)
    if (!status) return missing(source)
    const refusal = intoItself(files, source, target)
    if (refusal) return refusal
    if ((await entryAt(target)) && !overwrite)
      return `Error: "${target}" already exists. Set overwrite="true" to replace it, or choose another name.`

    let leftOut = 0
    // What is private is known by where it really lies.
    await copyEntry(await realEntryOf(source), target, {
      overwrite,
      filter: (entry) => {
        signal.throwIfAborted()
        const isPrivate = files.isPrivate(entry)
        if (isPrivate) leftOut++
        return !isPrivate
      },
    })
    notes.producedFilePath = target
    notes.producedIsDirectory = status.isDirectory()
    const note = leftOut > 0 ? ` ${leftOut} private entries were left out.` : ''
    return `Copied "${source}" to "${target}".${note}`
  },
})

/** Another disk can't take it by a new name alone. */
const moveEntry = async (source: string, target: string): Promise<void> => {
  try {
    await rename(source, target)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    // What is private is known by where it really lies.
    await copyEntry(await realEntryOf(source), target, { overwrite: true, preserveTimestamps: true })
    await rm(source, { recursive: true })
  }
}

export const movePath = defineFileTool({
  name: 'move_path',
  approval: 'Move/rename this path? It may overwrite the destination.',
  input: z.object(places),
  run: async ({ source: from, destination }, files, { notes }) => {
    const { source, target } = await sourceAndTarget(files, from, destination)
    await files.assertEntryAllowed(source)
    await files.assertAllowed(target, 'write')
    const entry = await entryAt(source)
    if (!entry) return missing(source)
    const refusal = intoItself(files, source, target)
    if (refusal) return refusal
    await mkdir(dirname(target), { recursive: true })
    await moveEntry(source, target)
    notes.producedFilePath = target
    notes.producedIsDirectory = entry.isDirectory()
    return `Moved "${source}" to "${target}".`
  },
})

export const deletePath = defineFileTool({
  name: 'delete_path',
  approval: 'Delete this file/folder? This is permanent.',
  input: z.object({ path: z.string() }),
  run: async ({ path: given }, files) => {
    const path = files.paths.resolvePath(given, files.scope)
    await files.assertEntryAllowed(path)
    if (!(await entryAt(path))) return missing(path)
    await rm(path, { recursive: true, maxRetries: 3 })
    return `Deleted "${path}".`
  },
})

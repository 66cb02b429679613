import { randomUUID } from 'node:crypto'
import { mkdir, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { renamePatiently } from '#main/node'
import { isThere } from './skill-folder.ts'

// No skill's name begins like these.
/** Folders that are only being made or deleted. */
const UNFINISHED = '.unfinished-'
/** A skill that makes room for its next version. */
const REPLACED = '.replaced-'

const newUnfinished = (rootDir: string): string => join(rootDir, UNFINISHED + randomUUID())
const remove = (folder: string): Promise<void> =>
  rm(folder, { recursive: true, force: true }).catch(() => undefined)

/** Lends a folder inside the library, which the list of skills doesn't show. It goes, whatever comes of the work. */
export const inUnfinished = async <Result>(
  rootDir: string,
  work: (folder: string) => Promise<Result>,
): Promise<Result> => {
  const folder = newUnfinished(rootDir)
  try {
    await mkdir(folder, { recursive: true })
    return await work(folder)
  } finally {
    await remove(folder)
  }
}

/** Deletes a folder: it is gone at once, however long its files take. */
export const discard = async (rootDir: string, name: string): Promise<void> => {
  const unfinished = newUnfinished(rootDir)
  await renamePatiently(join(rootDir, name), unfinished)
  await remove(unfinished)
}

/** Brings back a skill whose next version never came; otherwise the former one goes. */
const settleReplaced = async (rootDir: string, replaced: string): Promise<void> => {
  const name = replaced.slice(REPLACED.length)
  if (await isThere(join(rootDir, name))) await discard(rootDir, replaced)
  else await renamePatiently(join(rootDir, replaced), join(rootDir, name))
}

/** Makes a whole folder the skill of that name. Whoever is interrupted has the former one or this. */
export const putInPlace = async (rootDir: string, folder: string, name: string): Promise<void> => {
  const place = join(rootDir, name)
  if (!(await isThere(place))) return renamePatiently(folder, place)
  await renamePatiently(place, join(rootDir, REPLACED + name))
  try {
    await renamePatiently(folder, place)
  } finally {
    await settleReplaced(rootDir, REPLACED + name)
  }
}

/** The names of a library's folders, after an update that was interrupted was finished or undone. */
export const skillFolders = async (rootDir: string): Promise<readonly string[]> => {
  const read = async () =>
    (await readdir(rootDir, { withFileTypes: true })).flatMap((entry) =>
      entry.isDirectory() && !entry.name.startsWith(UNFINISHED) ? [entry.name] : [],
    )
  const isReplaced = (name: string) => name.startsWith(REPLACED)
  const names = await read()
  const replaced = names.filter(isReplaced)
  if (replaced.length === 0) return names
  for (const name of replaced) await settleReplaced(rootDir, name)
  return read()
}

/** Deletes what an earlier run of Norvanta left unfinished. */
export const removeUnfinished = async (rootDir: string): Promise<void> => {
  const names = await readdir(rootDir).catch(() => [])
  for (const name of names.filter((one) => one.startsWith(UNFINISHED))) await remove(join(rootDir, name))
}

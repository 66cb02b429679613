import { stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { localComputer } from '#main/node'
import { withTimeout } from '#shared/lib'

/** A network folder that is away may not answer for minutes. */
const LOOK_LIMIT_MS = 2000

/** Tells what stands at a path. It is "unknown" when nobody says in time, which is no reason to refuse it. */
const lookAt = (path: string): Promise<'folder' | 'file' | 'missing' | 'unknown'> =>
  withTimeout(stat(path), LOOK_LIMIT_MS).then(
    (found) => (found.isDirectory() ? 'folder' : 'file'),
    (error: NodeJS.ErrnoException) => (error.code === undefined ? 'unknown' : 'missing'),
  )

const absolutePathOf = (value: unknown, name: string): string => {
  if (typeof value !== 'string' || !value.trim()) throw new Error(`${name} must be a path or null`)
  const { path, home } = localComputer()
  const written = value.trim().replace(/^~(?=$|[\\/])/, () => home)
  if (!path.isAbsolute(written)) throw new Error(`${name} must be an absolute path`)
  return path.normalize(written)
}

/** Null takes the folder away. */
export const asFolder = async (value: unknown, name: string): Promise<string | null> => {
  if (value === null) return null
  const path = absolutePathOf(value, name)
  const found = await lookAt(path)
  if (found === 'missing') throw new Error(`${name} does not exist: ${path}. Create the folder first.`)
  if (found === 'file') throw new Error(`${name} is not a folder: ${path}`)
  return path
}

/** Null takes the template away. */
export const asTemplate = async (value: unknown, name: string, kind: string): Promise<string | null> => {
  if (value === null) return null
  const path = absolutePathOf(value, name)
  if (extname(path).toLowerCase() !== `.${kind}`) throw new Error(`${name} must be a .${kind} file`)
  const found = await lookAt(path)
  if (found === 'missing' || found === 'folder') throw new Error(`${name} does not exist: ${path}`)
  return path
}

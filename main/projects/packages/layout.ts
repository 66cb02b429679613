import { stat } from 'node:fs/promises'
import { parse } from 'node:path'
import { withTimeout } from '#shared/lib'

/** The folder of a package in which its skills lie. */
export const SKILLS_DIR = 'skills'
/** In bytes, packed as well as unpacked. */
export const LARGEST_PACKAGE = 262_144_000
/** A folder in the network that is away must not hold anybody up. */
const LOOK_LIMIT_MS = 2000

export const isThere = (path: string): Promise<boolean> =>
  withTimeout(stat(path), LOOK_LIMIT_MS).then(
    () => true,
    () => false,
  )

/** Another name for a file whose own is taken: "notes (2).md". */
export const numberedName = (wanted: string, count: number): string => {
  const { dir, name, ext } = parse(wanted)
  return `${dir && `${dir}/`}${name} (${count})${ext}`
}

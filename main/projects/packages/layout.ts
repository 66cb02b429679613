import { stat } from 'node:fs/promises'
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

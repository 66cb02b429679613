const MIB = 1024 * 1024
const GIB = 1024 * MIB

const gigabytes = (bytes: number) => (bytes / GIB).toFixed(1)

/** There is no room for a file. */
export class SpaceError extends Error {
  readonly space: { readonly requiredMb: number; readonly freeMb: number }

  constructor(requiredBytes: number, freeBytes: number) {
    super(
      `Not enough disk space: needs ~${gigabytes(requiredBytes)} GB, only ${gigabytes(freeBytes)} GB free`,
    )
    this.space = { requiredMb: Math.ceil(requiredBytes / MIB), freeMb: Math.floor(freeBytes / MIB) }
  }
}

/** The lack of room that a failure comes from, if it does. */
export const spaceIn = (error: unknown): SpaceError['space'] | undefined => {
  if (error instanceof SpaceError) return error.space
  return error instanceof Error && error.cause ? spaceIn(error.cause) : undefined
}

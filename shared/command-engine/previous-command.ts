/** Runs what a text meant. */
export type DeferredAction = () => void

interface PreviousCommand {
  readonly command: string
  readonly matches: readonly DeferredAction[]
}

let previous: PreviousCommand | null = null

/**
 * What a recogniser heard last without it being clear what is meant. When the final text turns out to mean
 * nothing, this still does. There is one for the whole process, because there is one person speaking.
 */
export const setPreviousCommandResults = (results: PreviousCommand | null): void => {
  previous = results
}
export const getPreviousCommandResults = (): PreviousCommand | null => previous

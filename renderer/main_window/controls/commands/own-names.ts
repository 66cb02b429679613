/** A name as people say it. */
export const plainName = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}']+/gu, ' ')
    .trim()

type FindNames = () => readonly string[]
let findOwnNames: FindNames | undefined

/** Tells the names that can be pressed here, whichever program is in front. The result ends it. */
export const offerNames = (find: FindNames | undefined): (() => void) => {
  findOwnNames = find
  return () => {
    findOwnNames = undefined
  }
}

export const ownNames = (): readonly string[] => findOwnNames?.() ?? []

/** Whether somebody means the name. Words such as "this" are left out of what they say. */
export const isMeantBy = (said: string, name: string): boolean =>
  ` ${plainName(name)}`.endsWith(` ${plainName(said)}`)

export const isOwnName = (said: string): boolean =>
  plainName(said) !== '' && ownNames().some((name) => isMeantBy(said, name))

interface Listed {
  readonly name: string
  readonly enabled: boolean
}

/** Sorts skills and connectors: those that are switched on come first, then it goes by their names. */
export const compareExtensions = (one: Listed, other: Listed): number =>
  Number(other.enabled) - Number(one.enabled) || one.name.localeCompare(other.name)

/** How an input is offered to a person. */
export interface ControlDescription {
  /** The command that the input gives. */
  readonly value: string
  /** Translation keys. */
  readonly title: string
  readonly description: string
}

/** The key of a description always stands beside that of the title. */
export const described = (value: string, key: string): ControlDescription => ({
  value,
  title: `common:${key}.title`,
  description: `common:${key}.description`,
})

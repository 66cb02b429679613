import { cutShort } from '#shared/lib'

/** What the model calls for. */
export interface ToolCall {
  readonly id: string
  readonly name: string
  readonly args: Readonly<Record<string, unknown>>
  /** Why it can't be made, for a model that wrote arguments which nobody can read. */
  readonly problem?: string
  /** The person has changed its arguments. */
  readonly isEdited?: boolean
}

export const LONGEST_SHOWN_VALUE = 2000

/** The arguments as people see them beside the step. */
export const displayToolArgs = (args: Readonly<Record<string, unknown>>): string =>
  JSON.stringify(args, (_, value: unknown) =>
    typeof value === 'string' ? cutShort(value, LONGEST_SHOWN_VALUE) : value,
  )

import { type NativeResult, ResultType } from '#shared/accessibility'

/** Null when this build of the module lacks the operation. */
type Answer<Data> = NativeResult<Data> | null | undefined

/** What the module gave, or null: it failed, found nothing or lacks the operation. */
export const dataOf = <Data>(answer: Answer<Data>): Data | null =>
  answer?.resultType === ResultType.Ok ? (answer.data ?? null) : null

export const errorsOf = (answer: Answer<unknown>): string => answer?.errors?.join(', ') ?? ''

export const isPermissionFailure = (answer: Answer<unknown>): boolean =>
  answer?.resultType === ResultType.PermissionDenied || answer?.resultType === ResultType.Unauthorized

export const messageOr = (error: unknown, otherwise: string): string =>
  error instanceof Error && error.message ? error.message : otherwise

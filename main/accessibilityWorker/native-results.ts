import { type NativeResult, ResultType } from '#shared/accessibility'

/** Null when this build of the module lacks the operation. */
type Answer<Data> = NativeResult<Data> | null | undefined

/** Reads the module's answer; null when the operation failed, found nothing or is missing. */
export const dataOf = <Data>(answer: Answer<Data>): Data | null =>
  answer?.resultType === ResultType.Ok ? (answer.data ?? null) : null

export const errorsOf = (answer: Answer<unknown>): string => answer?.errors?.join(', ') ?? ''

export const isPermissionFailure = (answer: Answer<unknown>): boolean =>
  answer?.resultType === ResultType.PermissionDenied || answer?.resultType === ResultType.Unauthorized

export type ResultKind =
  'Ok' | 'Invalid' | 'NotFound' | 'Unauthorized' | 'Offline' | 'NoResponse' | 'Unexpected'

/** One message, or for some refusals all messages that the cloud gives for one field. */
export type ResultError = string | readonly string[]

/**
 * How a call of the cloud ended. Nothing throws: callers test `resultType` and show `errors`. A module
 * that reports an outcome of its own in this shape may name a kind of its own.
 */
export interface ApiResult<Data = unknown, Kind extends string = ResultKind> {
  readonly resultType: Kind
  readonly errors: readonly ResultError[]
  readonly data?: Data
}

/** The kinds with their fixed messages. */
export const ApiResult = {
  Ok: <Data>(data?: Data): ApiResult<Data> =>
    data === undefined ? { resultType: 'Ok', errors: [] } : { resultType: 'Ok', errors: [], data },
  Invalid: (error: ResultError): ApiResult<never> => ({ resultType: 'Invalid', errors: [error] }),
  NotFound: (error = 'Unable to find the given resource.'): ApiResult<never> => ({
    resultType: 'NotFound',
    errors: [error],
  }),
  Unauthorized: (error = 'Your session has expired. Please sign in and try again.'): ApiResult<never> => ({
    resultType: 'Unauthorized',
    errors: [error],
  }),
  Offline: (): ApiResult<never> => ({
    resultType: 'Offline',
    errors: ['Network is offline. Please check your connection.'],
  }),
  NoResponse: (): ApiResult<never> => ({ resultType: 'NoResponse', errors: ['The server did not respond.'] }),
  Unexpected: (): ApiResult<never> => ({
    resultType: 'Unexpected',
    errors: ['An unexpected error has occurred. Please try again later.'],
  }),
} as const

import { i18n } from '#shared/localization'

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

/** The kinds with their messages, which people read where nothing else is known. */
export const ApiResult = {
  Ok: <Data>(data?: Data): ApiResult<Data> =>
    data === undefined ? { resultType: 'Ok', errors: [] } : { resultType: 'Ok', errors: [], data },
  Invalid: (error: ResultError): ApiResult<never> => ({ resultType: 'Invalid', errors: [error] }),
  NotFound: (error = i18n.t('common:cloud.notFound')): ApiResult<never> => ({
    resultType: 'NotFound',
    errors: [error],
  }),
  Unauthorized: (error = i18n.t('common:cloud.unauthorized')): ApiResult<never> => ({
    resultType: 'Unauthorized',
    errors: [error],
  }),
  Offline: (): ApiResult<never> => ({
    resultType: 'Offline',
    errors: [i18n.t('common:cloud.offline')],
  }),
  NoResponse: (): ApiResult<never> => ({
    resultType: 'NoResponse',
    errors: [i18n.t('common:cloud.noResponse')],
  }),
  Unexpected: (): ApiResult<never> => ({
    resultType: 'Unexpected',
    errors: [i18n.t('common:cloud.unexpected')],
  }),
} as const

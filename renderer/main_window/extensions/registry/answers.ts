import type { ApiResult } from '#shared/cloud'

/** What the cloud answered; fails with what it says when it refused. */
export const dataOf = async <Data>(answer: Promise<ApiResult<Data>>): Promise<Data> => {
  const { resultType, data, errors } = await answer
  if (resultType !== 'Ok' || data === undefined) throw new Error(errors.flat().join(' '))
  return data
}

import type { ApiResult } from '#shared/cloud'

/**
 * Saves a change of something that the cloud only takes whole. What others have changed of it may not have reached
 * this window yet, and would be taken back: the change is made on top of the newest copy, or not at all.
 */
export const onTopOfNewest = async <Newest, Saved>(
  newest: Promise<ApiResult<Newest>>,
  save: (newest: Newest) => Promise<ApiResult<Saved>>,
): Promise<ApiResult<Saved>> => {
  const { data, resultType, errors } = await newest
  return resultType === 'Ok' && data !== undefined ? save(data) : { resultType, errors }
}

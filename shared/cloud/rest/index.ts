/** How anything is asked of the cloud, whatever it is about. */
export { ApiResult, type ResultError } from './api-result.ts'
export { type Endpoint, endpoint, listWith, pathOf, recordWith } from './endpoints.ts'
export { RestClient } from './rest-client.ts'

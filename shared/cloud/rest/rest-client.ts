import axios, { type AxiosInstance, type AxiosRequestConfig, type AxiosResponse } from 'axios'
import { buildQueryString } from '#shared/lib'
import { ApiResult } from './api-result.ts'
import { DEFAULT_TIMEOUT_MS, type Endpoint, FILE_TIMEOUT_MS, isAnswerOf, pathOf } from './endpoints.ts'
import { refusalOf } from './refusal.ts'

export interface RestClientParts {
  /** Address that paths are appended to, without a trailing "/". */
  readonly baseUrl: string
  /** The runtime's own idea of whether there is a network. */
  readonly isOnline: () => boolean
  /** The way to the cloud where the runtime has none of its own that is right. */
  readonly fetch?: typeof fetch
  /**
   * The signed-in user's access token, read before every request. Without a reader the token of
   * `overrideToken` stays in force.
   */
  readonly readAccessToken?: () => string | null
}

/** Sends requests to the cloud and turns whatever comes of them into an `ApiResult`; it never throws. */
export class RestClient {
  readonly #parts: RestClientParts
  /** Its common headers live as long as the process: what is set on them goes with every later request. */
  readonly #http: AxiosInstance

  constructor(parts: RestClientParts) {
    this.#parts = parts
    const { fetch } = parts
    this.#http = axios.create({
      ...(fetch && { adapter: 'fetch', env: { fetch } }),
      timeout: DEFAULT_TIMEOUT_MS,
      headers: { common: { 'Access-Control-Allow-Origin': '*' } },
    })
  }

  /** One row of the endpoint table: its request is the body, or for a call without one the query. */
  async call<Request extends object, Answer>(
    row: Endpoint<Request, Answer>,
    request: Request,
    params?: Record<string, string>,
  ): Promise<ApiResult<Answer>> {
    const { method, timeoutMs: timeout } = row
    const hasBody = method !== 'GET' && method !== 'DELETE'
    const config = { method, timeout, ...(hasBody && { data: request }) }
    const path = pathOf(row, params)
    const result = await this.#send<Answer>(config, hasBody ? path : withQuery(path, request, row.query))
    return result.resultType === 'Ok' && !isAnswerOf(row, result.data) ? ApiResult.NoResponse() : result
  }

  sendGet<Answer>(path: string, base?: string): Promise<ApiResult<Answer>> {
    return this.#send({ method: 'GET' }, path, base)
  }

  sendGetFile(path: string, base?: string): Promise<ApiResult<ArrayBuffer>> {
    return this.#send({ method: 'GET', responseType: 'arraybuffer', timeout: FILE_TIMEOUT_MS }, path, base)
  }

  sendPost<Answer>(path: string, body: unknown, base?: string): Promise<ApiResult<Answer>> {
    return this.#send({ method: 'POST', data: body }, path, base)
  }

  sendPostForFile(path: string, body: unknown, base?: string): Promise<ApiResult<ArrayBuffer>> {
    return this.#send(
      { method: 'POST', data: body, responseType: 'arraybuffer', timeout: FILE_TIMEOUT_MS },
      path,
      base,
    )
  }

  uploadFile<Answer>(path: string, file: File, base?: string): Promise<ApiResult<Answer>> {
    const data = new FormData()
    data.append('file', file)
    return this.#send({ method: 'POST', data, timeout: FILE_TIMEOUT_MS }, path, base)
  }

  sendPut<Answer>(path: string, body: unknown, base?: string): Promise<ApiResult<Answer>> {
    return this.#send({ method: 'PUT', data: body }, path, base)
  }

  sendDelete<Answer>(path: string, base?: string): Promise<ApiResult<Answer>> {
    return this.#send({ method: 'DELETE' }, path, base)
  }

  /** Uploads to a storage address of another host, which must see neither the user's token nor ours. */
  putFile<Answer>(
    address: string,
    file: File,
    onProgress?: (percent: number) => void,
  ): Promise<ApiResult<Answer>> {
    const type = file.type === 'audio/mpeg' ? 'audio/mp3' : file.type || 'application/octet-stream'
    return this.#resultOf(
      axios.create().request({
        method: 'PUT',
        url: address,
        // Outside a browser the file's own type would win over the header.
        data: file.slice(0, file.size, type),
        timeout: FILE_TIMEOUT_MS,
        validateStatus: null,
        headers: { 'Content-Type': type },
        onUploadProgress: ({ loaded, total }) => {
          if (total) onProgress?.(Math.floor((100 * loaded) / total))
        },
      }),
    )
  }

  overrideToken(token: string): void {
    if (token) this.#setHeader('Authorization', `Bearer ${token}`)
    else delete this.#http.defaults.headers.common.Authorization
  }

  setCommandToken(token: string): void {
    this.#setHeader('X-COMMAND-TOKEN', token)
  }

  #setHeader(name: string, value: string): void {
    this.#http.defaults.headers.common[name] = value
  }

  async #send<Answer>(
    config: AxiosRequestConfig,
    path: string,
    base = this.#parts.baseUrl,
  ): Promise<ApiResult<Answer>> {
    if (this.#parts.readAccessToken) this.overrideToken(this.#parts.readAccessToken() ?? '')
    // Nothing leaves while the runtime is offline: the cloud may be near enough to act on it, and its
    // answer would still be taken for "offline".
    if (!this.#parts.isOnline()) return ApiResult.Offline()
    return this.#resultOf(this.#http.request({ ...config, url: base + path, validateStatus: null }))
  }

  async #resultOf<Answer>(request: Promise<AxiosResponse>): Promise<ApiResult<Answer>> {
    const response = await request.catch(() => null)
    if (!this.#parts.isOnline()) return ApiResult.Offline()
    if (!response) return ApiResult.NoResponse()
    switch (response.status) {
      case 200:
      case 204:
        return ApiResult.Ok(response.data === '' ? {} : (response.data ?? {}))
      case 400:
        return refusalOf(response.data)
      case 403:
        return ApiResult.Unauthorized()
      case 404:
        return ApiResult.NotFound()
      default:
        return ApiResult.Unexpected()
    }
  }
}

const withQuery = (path: string, request: object, style: 'form' | undefined): string => {
  if (style === 'form') return buildQueryString({ ...request }, path)
  const query = queryStringSerialize(request)
  return query ? `${path}?${query}` : path
}

/** The fields of a record as a query; fields without a value are left out, empty texts are not. */
export const queryStringSerialize = (record: object): string =>
  Object.entries(record)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
    .join('&')

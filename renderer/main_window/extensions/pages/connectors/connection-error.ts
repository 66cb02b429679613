import type { TFunction } from 'i18next'
import { isRecord } from '#shared/lib'
import { withDetail } from '#shared/localization'

type ConnectionErrorKind =
  | 'signInFailed'
  | 'accessDenied'
  | 'authExpired'
  | 'unreachable'
  | 'serverError'
  | 'wrongAddress'
  | 'noSignIn'
  | 'missingProgram'
  | 'programFailed'
  | 'unknown'

export interface ConnectionError {
  readonly kind: ConnectionErrorKind
  /** The server's own words. */
  readonly detail?: string
}

/** The first rule that fits holds. */
const rules: readonly (readonly [ConnectionErrorKind, RegExp])[] = [
  ['noSignIn', /named no page on which to sign in/i],
  [
    'signInFailed',
    /Authorization (?:was|response was)|waiting for authorization|authorization code for tokens|server gave no access|changed meanwhile|signed in meanwhile/i,
  ],
  ['accessDenied', /\(HTTP 403\)|status code \(403\)|\b403 Forbidden\b/i],
  [
    'authExpired',
    /Authentication failed for|\(HTTP 401\)|status code \(401\)|\bUnauthorized\b|invalid_token|missing authorization/i,
  ],
  [
    'unreachable',
    /net::ERR_|ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ETIMEDOUT|ENETUNREACH|fetch failed|timed out|socket hang up/i,
  ],
  [
    'serverError',
    /\(HTTP 5\d\d\)|status code \(5\d\d\)|Internal Server Error|Bad Gateway|Service Unavailable|Gateway Timeout/i,
  ],
  ['wrongAddress', /\(HTTP (?:404|405|410)\)|status code \((?:404|405|410)\)/i],
  ['missingProgram', /\bspawn\b.*\bENOENT\b/i],
  ['programFailed', /\bspawn\b.*\bE[A-Z]+\b|^Connection closed|The server has ended/i],
]

/** The first object in a text that holds JSON somewhere. */
const embeddedObject = (text: string): Record<string, unknown> | undefined => {
  for (let start = text.indexOf('{'); start !== -1; start = text.indexOf('{', start + 1)) {
    let depth = 0
    let isInString = false
    for (let end = start; end < text.length; end++) {
      const character = text[end]
      if (isInString && character === '\\') end++
      else if (character === '"') isInString = !isInString
      else if (!isInString && character === '{') depth++
      else if (!isInString && character === '}' && --depth === 0) {
        try {
          const read: unknown = JSON.parse(text.slice(start, end + 1))
          if (isRecord(read)) return read
        } catch {
          // A brace that begins something else.
        }
        break
      }
    }
  }
  return undefined
}

/** Tells people what went wrong, from whatever the server or the way to it reports. */
export const describeMcpConnectionError = (text: string): ConnectionError => {
  const embedded = embeddedObject(text)
  const error = isRecord(embedded?.error) ? embedded.error : undefined
  const detail = [error?.message, embedded?.error_description, embedded?.message, embedded?.error]
    .find((part): part is string => typeof part === 'string' && part.trim() !== '')
    ?.trim()
  const reason = isRecord(error?.data) ? String(error.data.reason) : ''
  const kind = /ACCESS_DENIED|FORBIDDEN/i.test(reason)
    ? 'accessDenied'
    : (rules.find(([, pattern]) => pattern.test(text))?.[0] ?? 'unknown')
  return { kind, detail }
}

/** What people can do about it. Where little is known of that, the server's own words stand beside it. */
export const connectionErrorMessage = (t: TFunction, error: string): string => {
  const { kind, detail } = describeMcpConnectionError(error)
  const isToldByServer = kind === 'accessDenied' || kind === 'unknown'
  return withDetail(t(`common:mcp.connectionError.${kind}.help`), (isToldByServer && detail) || '')
}

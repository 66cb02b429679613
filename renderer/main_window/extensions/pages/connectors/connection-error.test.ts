import { expect, test } from 'vitest'
import { describeMcpConnectionError } from './connection-error.ts'

test.each([
  ['Streamable HTTP error (HTTP 403)', 'accessDenied', undefined],
  ['{"error":{"message":" quota ","data":{"reason":"ACCESS_DENIED"}}}', 'accessDenied', 'quota'],
  ['This server is not ready to connect (missing authorization or configuration).', 'authExpired', undefined],
  [
    'Error {not json} {"error":"invalid_token","error_description":"a } in it"} (HTTP 401)',
    'authExpired',
    'a } in it',
  ],
  ['fetch failed: connect ECONNREFUSED 127.0.0.1:9', 'unreachable', undefined],
  ['net::ERR_PROXY_CONNECTION_FAILED', 'unreachable', undefined],
  ['Timed out waiting for authorization.', 'signInFailed', undefined],
  ['Bad answer (HTTP 502)', 'serverError', undefined],
  ['Bad answer (HTTP 404)', 'unknown', undefined],
  ['spawn documents-server ENOENT', 'missingProgram', undefined],
  ['{"message":"The licence has ended"}', 'unknown', 'The licence has ended'],
] as const)('%s', (text, kind, detail) => {
  expect(describeMcpConnectionError(text)).toEqual({ kind, detail })
})

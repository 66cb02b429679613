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
  ['Bad answer (HTTP 404)', 'wrongAddress', undefined],
  ['Authorization was superseded by a newer attempt.', 'signInFailed', undefined],
  ['The server named no page on which to sign in.', 'noSignIn', undefined],
  ['spawn documents-server ENOENT', 'missingProgram', undefined],
  ['spawn documents-server EACCES', 'programFailed', undefined],
  ['Connection closed: No such file: notes.txt', 'programFailed', undefined],
  ['{"message":"The licence has ended"}', 'unknown', 'The licence has ended'],
] as const)('%s', (text, kind, detail) => {
  expect(describeMcpConnectionError(text)).toEqual({ kind, detail })
})

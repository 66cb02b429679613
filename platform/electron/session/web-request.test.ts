import { expect, test } from 'vitest'
import { WebRequest } from './web-request.ts'

const details = { id: 1, method: 'GET', referrer: '', timestamp: 0, requestHeaders: {} }

test.each([
  ['*://*.example.com/*', 'https://www.example.com/a', true],
  ['*://*.example.com/*', 'http://example.com:8080/', true],
  ['*://*.example.com/*', 'https://notexample.com/', false],
  ['*://*.example.com/*', 'https://evil.org/www.example.com/', false],
  ['*://*.example.com/*', 'ftp://www.example.com/', false],
  ['https://example.com/api/*', 'https://example.com/api/v1', true],
  ['https://example.com/api/*', 'https://example.com/other', false],
  ['<all_urls>', 'file:///etc/hosts', true],
])('the pattern %s on %s: %s', async (pattern, url, matches) => {
  const webRequest = new WebRequest(() => undefined)
  webRequest.onBeforeSendHeaders({ urls: [pattern] }, (_details, answer) => answer({ cancel: true }))
  const answer = await webRequest.ask({ ...details, url, resourceType: 'image' })
  expect(answer).toEqual(matches ? { cancel: true } : {})
})

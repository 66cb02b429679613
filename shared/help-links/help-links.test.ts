import { expect, test } from 'vitest'
import { parseHelpLink, stripHelpLinks } from './index.ts'

test.each([
  ['norvanta-help:action/open-settings', { kind: 'action', id: 'open-settings' }],
  ['norvanta-help:article/voice/more', { kind: 'article', id: 'voice' }],
  ['norvanta-help:tour/panel', { kind: 'tour', id: 'panel' }],
  ['norvanta-help:action/format-disk', undefined],
  ['norvanta-help:tour/', undefined],
  ['Norvanta-help:tour/panel', undefined],
  [undefined, undefined],
])('the link %s leads to %o', (link, target) => {
  expect(parseHelpLink(link)).toEqual(target)
})

test('only lines of nothing but links go', () => {
  const tour = '[Show me](norvanta-help:tour/panel)'
  const action = '[Open Settings](norvanta-help:action/open-settings)'
  expect(stripHelpLinks(`Say “stop”, or ${tour}.\r\n\r\n  ${tour} ${action}\t\r\n`)).toBe(
    `Say “stop”, or ${tour}.`,
  )
})

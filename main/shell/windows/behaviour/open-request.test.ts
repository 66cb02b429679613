import { expect, test } from 'vitest'
import { mainWindowOpenRequest } from './open-request.ts'

const page = 'norvanta-app://app/'

test.each([
  ['https://norvanta.example/#/panel', false, { show: 'browser', url: 'https://norvanta.example/#/panel' }],
  [
    `${page}#/overlay/devices/7/panel?noToolbar=true`,
    false,
    { show: 'panel', route: '/overlay/devices/7/panel?noToolbar=true' },
  ],
  [
    `${page}#/overlay/devices/7/expression-controls?a=1`,
    true,
    { show: 'panel', route: '/overlay/devices/7/panel?noToolbar=true&startCamera=true' },
  ],
  [
    `${page}#/overlay/devices/7/voice-commands`,
    true,
    { show: 'panel', route: '/overlay/devices/7/panel?noToolbar=true&startVoice=true' },
  ],
  [`${page}#/overlay/devices/7/expression-controls`, false, null],
  [`${page}#/Command-Feed?noToolbar=true`, false, { show: 'command-feed' }],
  [`${page}#/settings`, true, null],
  [page, true, null],
  ['mailto:help@norvanta.example', true, null],
  ['file:///C:/Windows/System32/calc.exe', false, null],
])('a request for %s with a panel %s becomes %o', (url, hasPanel, request) => {
  expect(mainWindowOpenRequest(url, hasPanel)).toEqual(request)
})

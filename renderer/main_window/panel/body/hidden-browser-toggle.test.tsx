// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { HiddenBrowserToggle } from './hidden-browser-toggle.tsx'

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

test('the button is pressed while the browser is seen, and stays as it was when nobody answers', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const answers = [{ visible: false }, { visible: true }]
  const main = new FakeBridge({
    'browser-visibility': () => ({ exists: true, visible: true }),
    'browser-toggle': () => answers.shift() ?? Promise.reject(new Error('No window')),
  })
  Object.assign(window, { norvanta: main })
  await act(async () => show(<HiddenBrowserToggle />))
  const button = screen.getByRole('button', { name: 'Show hidden browser' })
  const seen = [button.getAttribute('aria-pressed')]
  for (let press = 0; press < 3; press += 1) {
    await act(async () => fireEvent.click(button))
    seen.push(button.getAttribute('aria-pressed'))
  }
  expect(seen).toEqual(['true', 'false', 'true', 'true'])
  act(() => main.emit('browser-visibility-changed', false))
  expect(button.getAttribute('aria-pressed')).toBe('false')
})

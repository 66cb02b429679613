import type { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { invokeFromPage, sendFromPage } from '#main/shell/testing'
import { handleIpcInvoke, ListTeller, onIpcEvent, sendToRenderer } from './index.ts'

const own = { url: 'norvanta-app://app/#/settings', parent: null }
const foreign = [
  ['an outside page', { url: 'https://login.example/norvanta-app://app/', parent: null }],
  ['another host of our scheme', { url: 'norvanta-app://app.example/', parent: null }],
  ['a frame inside our page', { url: own.url, parent: own as never }],
  ['a frame that is gone', null],
  [
    'a frame that was disposed',
    {
      parent: null,
      get url(): string {
        throw new Error('Render frame was disposed')
      },
    },
  ],
] as const

test('only the top frame of our own page is served, and a refusal logs none of its data', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const seal = vi.fn((_event, token: string) => `sealed ${token}`)
  const doubleClick = vi.fn()
  handleIpcInvoke('session-seal-refresh-token', seal)
  onIpcEvent('shell-title-bar-double-click', doubleClick)

  for (const [, frame] of foreign) {
    await expect(invokeFromPage('session-seal-refresh-token', ['hunter2'], frame)).rejects.toThrow()
    sendFromPage('shell-title-bar-double-click', [], frame)
  }
  expect(seal).not.toHaveBeenCalled()
  expect(doubleClick).not.toHaveBeenCalled()
  expect(warn).toHaveBeenCalledTimes(2 * foreign.length)
  expect(JSON.stringify(warn.mock.calls)).not.toMatch(/hunter2|example/)

  expect(await invokeFromPage('session-seal-refresh-token', ['hunter2'], own)).toBe('sealed hunter2')
  sendFromPage('shell-title-bar-double-click', [], own)
  expect(doubleClick).toHaveBeenCalledTimes(1)
})

test('a message to a window that is missing or destroyed is dropped', () => {
  const send = vi.fn()
  const windowThat = (isDestroyed: boolean) =>
    ({ isDestroyed: () => isDestroyed, webContents: { send } }) as unknown as BrowserWindow
  sendToRenderer(null, 'shell-navigate', '/a')
  sendToRenderer(windowThat(true), 'shell-navigate', '/b')
  sendToRenderer(windowThat(false), 'shell-navigate', '/c')
  expect(send.mock.calls).toEqual([['shell-navigate', '/c']])
})

test('a window gets a list only when it has another one, or none', () => {
  const teller = new ListTeller<{ id: string }>()
  const [tea, milk] = [{ id: 'tea' }, { id: 'milk' }]
  const first = teller.answer([tea, milk], undefined)
  expect(first?.entries).toEqual([tea, milk])
  expect(teller.answer([tea, milk], first?.number)).toBeNull()
  expect(teller.answer([tea, milk], undefined), 'another window').toEqual(first)
  for (const changed of [[milk, tea], [milk], [milk, { id: 'tea' }], []]) {
    const known = teller.answer([tea, milk], undefined)?.number
    expect(teller.answer(changed, known)?.entries).toEqual(changed)
  }
})

import { EventEmitter } from 'node:events'
import type { BrowserWindow, NotificationConstructorOptions } from 'electron'
import { expect, it } from 'vitest'
import { sendFromPage } from '#main/shell/testing'
import { registerNotices } from './notices.ts'

const shown: string[] = []

class FakeNotification extends EventEmitter {
  readonly options: NotificationConstructorOptions

  constructor(options: NotificationConstructorOptions) {
    super()
    this.options = options
  }
  show = () => void shown.push(`${this.options.title}: ${this.options.body}`)
  close = () => void shown.splice(0)
}

it('people who are elsewhere are told what is new in the panel, and nothing twice', () => {
  let isFocused = false
  let isReadAloud = false
  const webContents = { send: () => undefined }
  const panelWindow = { webContents, isFocused: () => isFocused, isDestroyed: () => false }
  registerNotices({
    windows: { panelWindow: panelWindow as unknown as BrowserWindow },
    Notification: FakeNotification as never,
    isReadAloud: () => isReadAloud,
  })
  const notify = (text: string | null, sender: object = webContents) =>
    sendFromPage('shell-notify', [text === null ? null : { title: 'New', text }], undefined, sender as never)

  notify('one')
  notify('x'.repeat(1000))
  expect(shown).toEqual([`New: ${'x'.repeat(300)}…`])
  notify('of another window', {})
  expect(shown).toHaveLength(1)
  notify(null)
  expect(shown).toEqual([])

  const readOut = () => sendFromPage('shell-read-out', ['Nothing has that name'])
  readOut()
  expect(shown).toEqual([])
  isReadAloud = true
  readOut()
  expect(shown).toEqual(['Nothing has that name: '])
  shown.length = 0

  isFocused = true
  notify('in front')
  readOut()
  expect(shown).toEqual([])
})

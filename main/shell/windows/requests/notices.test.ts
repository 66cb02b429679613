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
  const webContents = { send: () => undefined }
  const panelWindow = { webContents, isFocused: () => isFocused, isDestroyed: () => false }
  registerNotices({
    windows: { panelWindow: panelWindow as unknown as BrowserWindow },
    Notification: FakeNotification as never,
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
  isFocused = true
  notify('in front')
  expect(shown).toEqual([])
})

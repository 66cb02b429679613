import type { WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { relayTours } from './relay-tours.ts'

const fakeWindow = () => ({ isDestroyed: () => false, webContents: { send: vi.fn() } })

test('a tour is told to the other window, and to one that comes later', async () => {
  forgetListeners()
  const windows = { mainWindow: fakeWindow(), panelWindow: null as ReturnType<typeof fakeWindow> | null }
  const openPanel = vi.fn()
  relayTours({ windows: windows as never, openPanel })
  const step = { initiator: 'main', tourKey: 'dictation', stepIndex: 0 }
  const say = (
    channel: 'tourStarted' | 'tourStepChanged' | 'tourEnded',
    window: ReturnType<typeof fakeWindow>,
  ) => sendFromPage(channel, [step] as never, undefined, window.webContents as unknown as WebContents)

  say('tourStarted', windows.mainWindow)
  expect(openPanel).toHaveBeenCalledOnce()
  expect(await invokeFromPage('tour-running', [])).toEqual({ tourKey: 'dictation', stepIndex: 0 })

  const panel = fakeWindow()
  windows.panelWindow = panel
  say('tourEnded', windows.mainWindow)
  expect(panel.webContents.send.mock.calls).toEqual([['tourEnded', step]])
  say('tourStepChanged', panel)
  expect(windows.mainWindow.webContents.send, 'a step that came too late').not.toHaveBeenCalled()
  expect(await invokeFromPage('tour-running', [])).toBeNull()
})

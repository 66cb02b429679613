import type { BrowserWindow } from 'electron'
import { expect, it } from 'vitest'
import { publish } from '#shared/events/main'
import { ForegroundAppListener } from './index.ts'

it('tells the main window each change of program once, by the name that people know', () => {
  const sent: string[] = []
  const mainWindow = {
    isDestroyed: () => false,
    webContents: { send: (_: string, name: string) => sent.push(name) },
  } as unknown as BrowserWindow
  const listener = new ForegroundAppListener({ mainWindow })
  const change = (...names: (string | null)[]) => {
    for (const appName of names)
      publish('accessibilityAppChange', {
        currentApp: appName === null ? null : { name: 'A window', appName, processId: 1 },
        previousApp: null,
      })
    return sent.splice(0)
  }

  expect(change('Notepad.exe')).toEqual([])
  listener.startListening()
  listener.startListening()
  expect(change('excel.exe', 'EXCEL.EXE', 'olk.exe', 'Safari.app')).toEqual([
    'excel',
    'Microsoft Outlook',
    'safari',
  ])
  expect(change(null, null, 'safari', 'constructor')).toEqual(['', 'safari', 'constructor'])
  listener.stopListening()
  expect(change('WINWORD.EXE')).toEqual([])
  listener.startListening({ name: 'A letter', appName: 'WINWORD.EXE', processId: 1 })
  expect(change('WINWORD.EXE', 'constructor')).toEqual(['Word', 'constructor'])
})

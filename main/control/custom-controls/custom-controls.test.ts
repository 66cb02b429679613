import type { BrowserWindow } from 'electron'
import { expect, it } from 'vitest'
import { InputOrder } from '#main/control/output'
import { sendFromPage } from '#main/shell/testing'
import { GlobalCustomControlsService } from './index.ts'

const settings = { disableRemoteWorkflows: false }

/** What reaches which window when the control is fired. */
const fire = (...control: Parameters<GlobalCustomControlsService['sendCustomCommandEvent']>) =>
  fireBehind(new InputOrder(), ...control)
const fireBehind = (
  order: InputOrder,
  ...control: Parameters<GlobalCustomControlsService['sendCustomCommandEvent']>
) => {
  const sent: unknown[][] = []
  const window = (name: string) =>
    ({
      isDestroyed: () => false,
      webContents: { send: (...message: unknown[]) => sent.push([name, ...message]) },
    }) as unknown as BrowserWindow
  const windows = {
    mainWindow: window('main'),
    panelWindow: window('panel'),
    commandWindow: window('feed'),
    whenPanelListens: (act: () => void) => act(),
  }
  const controls = new GlobalCustomControlsService(windows, { getLocalSettings: () => settings }, order)
  controls.handle('norvanta-open-app', (value) => sent.push(['here', value]))
  controls.handle('norvanta-automate', (value) => sent.push(['here', value]))
  controls.sendCustomCommandEvent(...control)
  return sent
}
const told = (command: string, output: string) => ['feed', 'control-event', { command, output }]

it.each<[Parameters<typeof fire>, unknown[][]]>([
  [['norvanta-click-by-name', 'tap', true, 'Save'], [['panel', 'norvanta-click-by-name', 'Save']]],
  [['norvanta-click-by-name', 'tap', true], []],
  [['norvanta-summarize-text', 'summarize', false, ''], []],
  [['norvanta-change-profile', 'change to', false, 'Work'], [['main', 'norvanta-change-profile', 'Work']]],
  [['norvanta-change-profile', 'change to'], []],
  [['norvanta-stop-generate-text', 'stop', false, 'now'], [['panel', 'norvanta-stop-generate-text']]],
  [
    ['norvanta-pause-camera', 'pause camera'],
    [told('norvanta-pause-camera', 'pause camera'), ['panel', 'norvanta-pause-camera']],
  ],
  [
    ['norvanta-start-optimistic-mode', ''],
    [told('norvanta-start-optimistic-mode', ''), ['main', 'norvanta-start-optimistic-mode']],
  ],
  [['a-device-s-own', 'Lights on', true, 'x'], [told('a-device-s-own', 'Lights on')]],
  [['norvanta-open-app', 'open', true, 'Notes'], [['here', 'Notes']]],
  [['', 'open', true, 'Notes'], []],
])('%j reaches %j', (control, messages) => {
  expect(fire(...control)).toEqual(messages)
})

it('another device starts no workflow where that is switched off; the person here does', () => {
  const start = (isRemote: boolean) => fire('norvanta-automate', 'automate', isRemote, 'Tidy up')
  const started = [['here', 'Tidy up']]
  expect(start(true)).toEqual(started)
  settings.disableRemoteWorkflows = true
  expect(start(true)).toEqual([])
  expect(start(false)).toEqual(started)
})

it('presses no button while a text is being typed', async () => {
  const order = new InputOrder()
  let finish = () => {}
  const text = order.runText(
    () =>
      new Promise<void>((resolve) => {
        finish = resolve
      }),
  )
  const sent = fireBehind(order, 'norvanta-click-by-name', 'tap', false, 'Send')
  const atOnce = fireBehind(order, 'norvanta-stop-generate-text', 'stop')
  expect([sent, atOnce]).toEqual([[], [['panel', 'norvanta-stop-generate-text']]])
  finish()
  await text
  await expect.poll(() => sent).toEqual([['panel', 'norvanta-click-by-name', 'Send']])
})

it.each([
  ['the field is pressed', () => sendFromPage('accessibility-press-over', [])],
  ['somebody stops everything', (order: InputOrder) => order.drop()],
])('types and presses nothing in the field before until %s', async (_name, end) => {
  const order = new InputOrder()
  const done: string[] = []
  const press = async () => done.push('key') > 0
  const sent = fireBehind(order, 'norvanta-click-by-name', 'tap', false, 'Town')
  const text = order.runText(async () => done.push('text'))
  const key = order.run(press)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect([sent, done]).toEqual([[['panel', 'norvanta-click-by-name', 'Town']], []])
  end(order)
  await Promise.all([text, key])
  expect(done[0]).toBe('text')
  await order.run(press)
  expect(done.at(-1), 'Later ones come at once').toBe('key')
})

import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { referenceProgram } from '../../main/mcp-client/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page

beforeAll(async () => {
  norvanta = (await installSignedIn()).norvanta
  await norvanta.start()
  page = await norvanta.window()
})
afterAll(() => norvanta.uninstall())

const button = (name: string) => page.getByRole('button', { name, exact: true })
const isFocused = (target: Locator) => target.evaluate((element) => element === document.activeElement)

/** Goes there with the Tab key, and presses another one. */
const press = async (target: Locator, key = 'Enter') => {
  await target.waitFor()
  for (let steps = 0; steps < 100 && !(await isFocused(target)); steps += 1) await page.keyboard.press('Tab')
  expect(await isFocused(target)).toBe(true)
  await page.keyboard.press(key)
}
const write = async (field: string, text: string) => {
  await press(page.getByRole('textbox', { name: field, exact: true }), 'End')
  await page.keyboard.type(text)
}

test('With the keyboard alone people add a server by hand, find its tools, switch one off and delete it', async () => {
  await press(page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions' }))
  await press(page.getByRole('main').getByRole('link', { name: 'Connectors' }))
  await press(button('Add a server'))
  const { command, args } = referenceProgram
  await write('Name', 'Everything')
  await write('Description', 'Shows what servers can do')
  await write('Command', command)
  await write('Arguments', args.map((one) => `"${one}"`).join(' '))
  await write('New variable', 'GREETING=hello')
  await press(button('Test connection'))
  await page.getByText('13/13').waitFor()
  await press(page.getByRole('checkbox', { name: 'get-env' }), 'Space')
  await press(button('Add server'))

  const card = page.getByRole('article').filter({ hasText: 'Shows what servers can do' })
  await card.getByText('12/13').waitFor()
  await press(button('everything'))
  await press(page.getByRole('dialog').getByRole('button', { name: 'Delete' }))
  await press(button('No'))
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(card.getByRole('button', { name: 'Delete' }))
  await press(button('Yes'))
  await page.getByRole('heading', { name: 'No connectors yet' }).waitFor()
})

test('The pages of connectors have room for large German texts, and everybody can use them', async () => {
  const invoke = (channel: string, ...args: unknown[]) =>
    page.evaluate(`norvanta.invoke('${channel}', ${args.map((arg) => JSON.stringify(arg)).join()})`)
  await invoke('connectors-create', {
    name: 'everything',
    description: 'Zeigt, was Server können',
    transport: 'stdio',
    ...referenceProgram,
  })
  await invoke('connectors-test', 'everything')
  await invoke('connectors-create', {
    name: 'kalender',
    description: 'Termine',
    transport: 'http',
    url: 'http://127.0.0.1:9/mcp',
  })
  await invoke('connectors-test', 'kalender')
  await chooseLargeGermanTexts(page)
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Erweiterungen' }).click()
  await page.getByRole('main').getByRole('link', { name: 'Konnektoren' }).click()
  await button('everything').waitFor()
  await expectRoomForEverybody(page)

  for (const name of ['everything', 'kalender']) {
    await button(name).click()
    await page.getByRole('dialog').waitFor()
    await expectRoomForEverybody(page, '[role=dialog]')
    await page.keyboard.press('Escape')
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }
  await button('Server hinzufügen').click()
  await expectRoomForEverybody(page, '[role=dialog]')
  await page.getByText('HTTP', { exact: true }).click()
  for (const way of ['API-Schlüssel', 'Eigene Kopfzeilen', 'OAuth']) {
    await page.getByText(way, { exact: true }).click()
    await expectRoomForEverybody(page, '[role=dialog]')
  }
})

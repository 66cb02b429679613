import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta

beforeEach(async () => {
  ;({ norvanta } = await installSignedIn())
  await norvanta.start()
})
afterEach(() => norvanta.uninstall())

const sizeOf = (window: Page) => window.evaluate(() => getComputedStyle(document.documentElement).fontSize)
const expectSizeEverywhere = async (size: string) => {
  for (const address of [undefined, '/panel'])
    await expect.poll(async () => sizeOf(await norvanta.window(address)), { timeout: 30_000 }).toBe(size)
}

test('A setting found by its words counts in every window, also after the application was killed', async () => {
  await expectSizeEverywhere('16px')
  const window = await norvanta.window()
  await window.getByRole('menuitem', { name: 'Settings' }).click()
  await window.getByRole('searchbox', { name: 'Search' }).fill('text size')
  await window.getByRole('slider', { name: 'Text Size' }).press('End')
  await expectSizeEverywhere('20px')

  await norvanta.quit('SIGKILL')
  await norvanta.start()
  await (await norvanta.window()).getByRole('heading', { name: 'Workspace' }).waitFor()
  await expectSizeEverywhere('20px')
})

test('A new shortcut opens the panel from any program, and the old one is free again', async () => {
  const window = await norvanta.window()
  const panel = await norvanta.window('/panel')
  const composer = panel.getByRole('textbox').first()
  await window.getByRole('menuitem', { name: 'Settings' }).click()
  await window.getByRole('button', { name: 'Clear shortcut' }).click()
  const keys = window.getByRole('combobox', { name: 'Toggle Panel' })
  for (const key of ['Control', 'Shift', 'K']) {
    await keys.fill(key)
    await window.getByRole('option', { name: key, exact: true }).click()
  }
  await keys.press('Escape')
  await window.getByRole('button', { name: 'Close' }).click()

  // The first press may come before the shortcut is taken up.
  await eventually('The panel opens', async () => {
    await norvanta.onScreen('xdotool', 'key', 'ctrl+shift+k')
    return composer.waitFor({ timeout: 10_000 }).then(
      () => true,
      () => false,
    )
  })
  await norvanta.onScreen('xdotool', 'key', 'alt+p')
  await norvanta.onScreen('xdotool', 'key', 'ctrl+shift+k')
  // One of the two has folded it.
  await composer.waitFor({ state: 'detached' })
})

import { afterEach, beforeEach, expect, test } from 'vitest'
import { eventually, installSignedIn, type Norvanta, serveModels } from '../harness/index.ts'

let norvanta: Norvanta

beforeEach(async () => {
  ;({ norvanta } = await installSignedIn())
  await norvanta.start()
})
afterEach(() => norvanta.uninstall())

const expectEverywhere = async <Value>(read: () => Value, value: Value) => {
  for (const address of [undefined, '/panel']) {
    const window = await norvanta.window(address)
    await expect.poll(() => window.evaluate(read)).toBe(value)
  }
}
const expectSizeEverywhere = (size: string) =>
  expectEverywhere(() => getComputedStyle(document.documentElement).fontSize, size)
const expectDarkEverywhere = () =>
  expectEverywhere(() => getComputedStyle(document.documentElement).colorScheme, 'dark')

test('A setting found by its words counts in every window, also after the application was killed', async () => {
  await expectSizeEverywhere('16px')
  const window = await norvanta.window()
  const hasFocus = (role: 'menuitem' | 'searchbox', name: string) =>
    expect
      .poll(() => window.getByRole(role, { name }).evaluate((found) => found === document.activeElement))
      .toBe(true)
  await window.getByRole('menuitem', { name: 'Settings' }).press('Enter')
  await hasFocus('searchbox', 'Search')
  await window.keyboard.type('text size')
  await window.getByRole('slider', { name: 'Text Size' }).press('End')
  await expectSizeEverywhere('20px')
  await window.getByRole('searchbox', { name: 'Search' }).fill('theme')
  // A hand that trembles presses twice, and the list stays open.
  await window.getByRole('button', { name: 'Theme' }).dblclick()
  await window.getByRole('option', { name: 'Dark' }).click()
  await expectDarkEverywhere()
  await window.getByRole('button', { name: 'Close' }).press('Enter')
  await hasFocus('menuitem', 'Settings')

  await norvanta.quit('SIGKILL')
  await norvanta.start()
  await (await norvanta.window()).getByRole('heading', { name: 'Workspace' }).waitFor()
  await expectSizeEverywhere('20px')
  await expectDarkEverywhere()
})

test('Settings open over whatever page somebody is on, and lead back to it', async () => {
  const window = await norvanta.window()
  const main = window.getByRole('main')
  const menuItem = (name: string) => window.getByRole('menubar').getByRole('menuitem', { name })
  const settings = window.getByRole('dialog', { name: 'Settings' })
  const way = () => window.getByRole('navigation', { name: 'Breadcrumb' }).allInnerTexts()
  const expectSettingsOver = async (title: string, open = () => menuItem('Settings').click()) => {
    const heading = main.getByRole('heading', { name: title, level: 1 })
    await heading.waitFor()
    const before = await way()
    await open()
    await settings.getByRole('searchbox', { name: 'Search' }).waitFor()
    expect([await heading.count(), await way()]).toEqual([1, before])
    await settings.getByRole('button', { name: 'Close', exact: true }).click()
    await settings.waitFor({ state: 'detached' })
    await heading.waitFor()
  }
  await menuItem('Support').click()
  await window.getByRole('searchbox', { name: 'Search help' }).fill('dictate')
  await window.getByRole('link', { name: 'Dictate texts' }).click()
  await expectSettingsOver('Dictate texts', () => main.getByRole('button', { name: 'Open Settings' }).click())
  await expectSettingsOver('Dictate texts')

  await menuItem('App Controls').click()
  await main.getByRole('link', { name: 'My first controls' }).click()
  await expectSettingsOver('My first controls')

  await menuItem('Projects').click()
  await main.getByRole('button', { name: 'Spreadsheet reports' }).click()
  await expectSettingsOver('New project')
})

test('The chosen model is fetched, runs from then on, and can be deleted again', async () => {
  serveModels(norvanta, [
    { name: 'Feather', rules: [] },
    { name: 'Quill', rules: [] },
  ])
  await norvanta.quit()
  await norvanta.start()
  const openModels = async () => {
    const window = await norvanta.window()
    await window.getByRole('menuitem', { name: 'Settings' }).click()
    await window.getByRole('searchbox', { name: 'Search' }).fill('ai model')
    return window
  }
  const window = await openModels()
  await window.getByRole('button', { name: 'Model Size' }).filter({ hasText: 'Feather' }).click()
  await window.getByRole('option', { name: /Quill/ }).click()
  await window.getByRole('button', { name: 'Download', exact: true }).click()
  await window.getByText('ready to use').waitFor()

  await norvanta.quit('SIGKILL')
  await norvanta.start()
  const later = await openModels()
  await later.getByRole('button', { name: 'Model Size' }).filter({ hasText: 'Quill' }).waitFor()
  await later.getByRole('button', { name: 'Delete download' }).click()
  await later.getByRole('button', { name: 'Delete', exact: true }).click()
  await later.getByText('not downloaded yet').waitFor()
})

test('What is set in the panel counts in the main window, and the other way round', async () => {
  const window = await norvanta.window()
  const panel = await norvanta.window('/panel')
  await panel.getByRole('button').first().press('Enter')
  await panel.getByRole('button', { name: 'Settings', exact: true }).click()
  await panel.getByRole('slider', { name: 'Text Size' }).press('Home')
  await expectSizeEverywhere('12px')
  const switching = { name: 'Automatic Control Switching' }
  const wasOn = await panel.getByRole('switch', switching).isChecked()
  await panel.getByRole('switch', switching).click()
  await panel.getByRole('button', { name: 'Advanced Settings' }).click()
  await window.getByRole('switch', { ...switching, checked: !wasOn }).waitFor()

  await window.getByRole('searchbox', { name: 'Search' }).fill('text generation')
  const texts = window.getByRole('switch', { name: 'Text generation' })
  await panel.getByRole('button').first().press('Enter')
  await panel.getByRole('tab', { name: 'Create' }).click()
  const notice = panel.getByText('Intelligent Tasks is Disabled')
  await texts.click()
  await notice.waitFor()
  await texts.click()
  await notice.waitFor({ state: 'detached' })
})

test('A new shortcut opens the panel from any program, and the old one is free again', async () => {
  const window = await norvanta.window()
  const panel = await norvanta.window('/panel')
  const composer = panel.getByRole('textbox').first()
  await window.getByRole('menuitem', { name: 'Settings' }).click()
  await window.getByRole('searchbox', { name: 'Search' }).fill('toggle panel')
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
  // Without the keyboard the panel would only be given that.
  await eventually('The keyboard for the panel', async () => {
    const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
    return (await name.catch(() => '')).includes('Panel')
  })
  await norvanta.onScreen('xdotool', 'key', 'alt+p')
  await norvanta.onScreen('xdotool', 'key', 'ctrl+shift+k')
  // One of the two has folded it.
  await composer.waitFor({ state: 'detached' })
})

test('A feature that has been switched on leads to its own part of the settings', async () => {
  const window = await norvanta.window()
  await window.getByRole('menuitem', { name: 'Settings' }).waitFor()
  await window.evaluate("location.hash = '/extensions/features'")
  await window.getByRole('main').getByText('Enable', { exact: true }).first().click()
  await window.getByRole('main').getByRole('button', { name: 'Camera Controls' }).click()
  await window.getByRole('link', { name: 'Open camera settings' }).click()
  const isInSight = () =>
    window.evaluate(() => {
      const { top = Number.NaN } = document.getElementById('settings-camera')?.getBoundingClientRect() ?? {}
      return top >= 0 && top < innerHeight / 2
    })
  await expect.poll(isInSight).toBe(true)
})

import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { createAccount, eventually, goToItem, Norvanta, signIn, signOut } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page

// Each journey starts at the landing page and ends there.
beforeAll(async () => {
  norvanta = await Norvanta.install()
  await norvanta.start()
  page = await norvanta.window()
})
afterAll(() => norvanta.uninstall())

const button = (name: string) => page.getByRole('button', { name })
const link = (name: string) => page.getByRole('link', { name })
/** Of the account. */
const menu = () => page.getByRole('menu')
const places = () => page.getByRole('menubar').getByRole('menuitem')
/** Opens a dialog over the page; the others are pages. */
const settings = () => places().filter({ hasText: 'Settings' })
const pages = () =>
  page.getByRole('menubar').locator('[role=menuitem]:not([aria-haspopup])').filter({ hasNotText: 'Settings' })
const isChosen = (place: Locator) => expect.poll(() => place.getAttribute('aria-current')).toBe('page')
const themes = () => page.getByRole('combobox', { name: 'Select a Theme' })
const textSize = () => page.getByRole('slider', { name: 'Text Size' })
const styleOfPage = (property: string) =>
  page.evaluate((name) => getComputedStyle(document.documentElement).getPropertyValue(name), property)

const isFocused = (target: Locator) => target.evaluate((element) => element === document.activeElement)
/** Goes there with the Tab key, as far as it takes. */
const reach = async (target: Locator) => {
  await target.waitFor()
  for (let steps = 0; steps < 100; steps += 1) {
    if (await isFocused(target)) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`The Tab key doesn't lead to ${target}`)
}
const press = async (target: Locator, key = 'Enter') => {
  await reach(target)
  await page.keyboard.press(key)
}

test('The keyboard alone is enough for everything in the main window', async () => {
  const { keyboard } = page
  await press(link('Create Account'))
  for (const [field, text] of [
    ['Email', 'keyboard@example.com'],
    ['First name', 'Kim'],
    ['Password', 'correct horse'],
  ] as const) {
    await reach(page.getByRole('textbox', { name: field }))
    await keyboard.type(text)
  }
  await keyboard.press('Enter')

  // Nobody has to wait until all of an introduction's page has come in.
  await press(button("Let's get started!").first())
  await press(page.getByRole('checkbox', { name: 'Create & Design' }), 'Space')
  await press(button('Continue with 1 interest').first())
  await press(button('See Me In Action').first())
  await press(button('Complete Setup').first())
  const suggestions = page.getByRole('region', { name: 'Create' }).getByRole('button')
  await press(suggestions.first())
  const field = (await norvanta.window('/panel')).locator('#panel-composer-input')
  await expect.poll(() => field.inputValue()).not.toBe('')
  await field.fill('my own words')
  await press(suggestions.nth(1))
  await expect.poll(() => field.inputValue()).not.toBe('my own words')
  const request = await field.inputValue()
  await press(suggestions.nth(2))
  await expect.poll(() => field.inputValue()).not.toBe(request)
  for (const former of [request, 'my own words']) {
    await field.press('Control+z')
    expect(await field.inputValue()).toBe(former)
  }
  await places().first().waitFor()
  for (const place of await pages().all()) {
    await press(place)
    await isChosen(place)
  }
  await press(settings())
  await press(page.getByRole('dialog').getByRole('searchbox'))
  await keyboard.type('login')
  await press(page.getByRole('switch', { name: 'Automatically Start Norvanta' }), 'Space')
  await keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(button('Connected'))
  await page.getByRole('dialog').waitFor()
  await keyboard.press('Escape')
  await expect.poll(() => isFocused(button('Connected'))).toBe(true)

  await press(button('User Menu'))
  await reach(menu().getByRole('menuitem').first())
  await goToItem(menu().getByRole('menuitem', { name: 'Notifications' }), 'Not')
  await keyboard.press('Enter')
  await page.getByRole('heading', { name: 'Notification Center' }).waitFor()

  await press(places().first())
  await press(button('User Menu'))
  await press(themes(), 'Space')
  await page.getByRole('option', { name: 'Dark' }).waitFor()
  await keyboard.press('End')
  await keyboard.press('Enter')
  await expect.poll(() => styleOfPage('color-scheme')).toBe('dark')
  await press(textSize(), 'End')
  await expect.poll(() => styleOfPage('font-size')).toBe('20px')
  await press(menu().getByRole('menuitem', { name: 'Language' }))
  await press(button('Display Language'))
  await goToItem(page.getByRole('option', { name: 'Français' }), 'Fran')
  await keyboard.press('Enter')
  await press(button('Save'))
  await page.getByRole('heading', { name: 'Espace de travail' }).waitFor()

  await press(page.locator('#user-menu'))
  await press(menu().getByRole('menuitem').first(), 'End')
  await keyboard.press('Enter')

  // The landing speaks their language still.
  await link('Créer un compte').waitFor()
  await press(button('Langue'))
  await press(button('Langue d’affichage'))
  await goToItem(page.getByRole('option', { name: /^English —/ }), 'Engl')
  await keyboard.press('Enter')
  await press(button('Enregistrer'))
  await link('Create Account').waitFor()
})

/** Presses a place while the page of another one still fades in. */
const pressWhileFading = async (before: string, place: string) => {
  const slow = await page.addStyleTag({
    content: '::view-transition-new(*) { animation-duration: 5s !important }',
  })
  const target = places().filter({ hasText: place })
  const { x, y, width, height } = (await target.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  await places().filter({ hasText: before }).click()
  const isFading = "document.getAnimations().some(({ effect }) => effect.pseudoElement?.includes('view'))"
  await eventually('A page that fades in', () => page.evaluate<boolean>(isFading))
  // Not the place's own click: that would wait until a press can reach it.
  await page.mouse.click(x + width / 2, y + height / 2)
  await isChosen(target)
  await slow.evaluate('style => style.remove()')
}

test('The mouse alone does the same', async () => {
  const account = await createAccount(norvanta)
  // A double click leads one page on, too.
  for (const name of ["Let's get started!", 'Continue', 'See Me In Action', 'Complete Setup'])
    await button(name).first().dblclick()
  await places().first().waitFor()
  await signOut(norvanta)
  await signIn(norvanta, account)

  await places().first().waitFor()
  for (const place of await pages().all()) {
    await place.click()
    await isChosen(place)
  }
  await pressWhileFading('Workspace', 'App Controls')
  await settings().click()
  await page.getByRole('dialog').getByRole('button', { name: 'Close', exact: true }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await button('Connected').click()
  await page.getByRole('dialog').waitFor()
  // The first press beside it only closes it.
  await page.mouse.click(5, 500)
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await button('User Menu').click()
  await menu().getByRole('menuitem', { name: 'Notifications' }).click()
  await page.getByRole('heading', { name: 'Notification Center' }).waitFor()
  await places().first().click()

  // Pointing at it is enough.
  await button('User Menu').hover()
  await themes().click()
  await page.getByRole('option', { name: 'Dark' }).click()
  await expect.poll(() => styleOfPage('color-scheme')).toBe('dark')
  await textSize().click({ position: { x: 1, y: 5 } })
  await expect.poll(() => styleOfPage('font-size')).toBe('12px')
  await menu().getByRole('menuitem', { name: 'Language' }).click()
  await button('Display Language').click()
  await page.getByRole('option', { name: 'Español' }).click()
  await button('Save').click()
  await page.getByRole('heading', { name: 'Espacio de trabajo' }).waitFor()

  await page.locator('#user-menu').click()
  await menu().getByRole('menuitem').last().click()
  await link('Crear cuenta').waitFor()
})

import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { installSignedIn, type Norvanta, openLetter, Phone, ScreenReader } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person
let page: Page
let reader: ScreenReader | null = null

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await norvanta.start()
  page = await norvanta.window()
})
afterEach(async () => {
  reader?.stop()
  await norvanta.uninstall()
})

/** People choose what they have heard to the end. */
const press = async (...keys: string[]) => {
  for (const key of keys) {
    if (key === 'Enter') await reader?.finish()
    await page.keyboard.press(key)
  }
}
/** The element with the focus, by its text or name. */
const focused = () =>
  page.evaluate(() => {
    const element = document.activeElement
    if (!element || element === document.body) return ''
    return element.getAttribute('aria-label') ?? element.textContent ?? ''
  })
/** Goes on with the Tab key, as far as it takes. */
const tabTo = async (what: string) => {
  for (let stops = 0; stops < 60; stops++) {
    if ((await focused()).includes(what)) return
    await press('Tab')
  }
  throw new Error(`"${what}" isn't reached by the Tab key`)
}
const saved = async () => (await person.profiles.getDeviceProfiles()).data?.[0]

test('Somebody teaches Norvanta a phrase by keyboard alone, and it does what they asked for', async () => {
  const controls = (await saved())?.configuration.macros ?? []
  await page.getByRole('menubar').first().waitFor()
  reader = await ScreenReader.start(norvanta)
  await tabTo('App Controls')
  await press('Enter')
  await page.getByRole('main').getByRole('link', { name: 'My first controls' }).waitFor()
  await tabTo('My first controls')
  await press('Enter')
  // The link is gone; whoever can't see the page hears where they are.
  await page
    .getByRole('heading', { name: 'My first controls', level: 1 })
    .and(page.locator(':focus'))
    .waitFor()
  await tabTo('Add Control')
  await press('Enter')

  await page.getByRole('textbox', { name: 'Voice Control' }).and(page.locator(':focus')).waitFor()
  await reader?.hear('Voice Control')
  await page.keyboard.type('greet mia')
  await press('Enter')
  await expect.poll(focused).toContain('Type')
  await reader?.hear('Step 1')
  await press('Tab')
  await reader?.hear('Text entry')
  await page.keyboard.type('Mia gets an ')
  await tabTo('Add Step')
  await press('Enter')
  await page.getByRole('group', { name: 'Step 2' }).waitFor()
  await expect.poll(focused).toContain('Press Key')
  await reader?.hear('Step 2')
  await press('Tab')
  await reader?.hear('Keys')
  for (const key of ['shift', 'a']) {
    await page.keyboard.type(key)
    await press('Enter')
  }
  await page.getByRole('complementary').getByText('Shift · A').waitFor()
  await tabTo('Save')
  await press('Enter')

  // It comes back to where the new control stands among the others.
  await expect.poll(focused).toContain("Say 'greet mia'")
  await page.getByText('App controls saved.').waitFor()
  await reader?.hear('App controls saved.')
  const macros = (await saved())?.configuration.macros
  expect([macros?.length, macros?.[0]?.commands]).toEqual([controls.length + 1, ['greet mia']])

  const letter = await openLetter(norvanta)
  const phone = await Phone.connect(person)
  try {
    await phone.command('greet mia')
    await expect.poll(letter.text).toBe('Mia gets an A')
  } finally {
    await phone.switchOff()
    letter.close()
  }
})

test('Edits stay when they can’t be saved, and whoever leaves is asked about them', async () => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'App Controls' }).click()
  await page.getByRole('main').getByRole('link', { name: 'My first controls' }).click()
  const name = page.getByRole('textbox', { name: 'App Name' })
  await name.fill('My letters')
  const [control] = (await saved())?.configuration.macros ?? []
  await page.getByRole('button', { name: control?.name ?? '' }).click()
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  const phrase = page.getByRole('textbox', { name: 'Voice Control' }).first()
  await phrase.fill('say thanks')
  await page.getByRole('button', { name: 'Save and Finish' }).click()
  // Two controls have the phrase now.
  const reasons = page
    .getByRole('complementary')
    .filter({ hasText: 'Error saving app controls due to conflicts' })
  await reasons.getByText('Identical control inputs').waitFor()
  expect([await name.inputValue(), (await saved())?.name]).toEqual(['My letters', 'My first controls'])

  await page.getByRole('menubar').getByRole('menuitem', { name: 'Workspace' }).click()
  const question = page.getByRole('dialog', { name: 'You have unsaved changes.' })
  await question.getByRole('button', { name: 'Save and Exit' }).click()
  await question.waitFor({ state: 'detached' })
  expect([await name.inputValue(), await phrase.inputValue()]).toEqual(['My letters', 'say thanks'])
  await page.getByRole('button', { name: 'User Menu' }).click()
  await page.getByRole('menuitem', { name: 'Sign Out' }).click()
  await question.getByRole('button', { name: 'Cancel' }).click()

  await phrase.fill('say good morning')
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Workspace' }).click()
  await question.getByRole('button', { name: 'Save and Exit' }).click()
  await name.waitFor({ state: 'detached' })
  const profile = await saved()
  expect([profile?.name, profile?.configuration.macros?.[0]?.commands[0]]).toEqual([
    'My letters',
    'say good morning',
  ])
})

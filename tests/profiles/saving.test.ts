import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ProfileUpdateModel } from '#shared/devices'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { connectedComputer, eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person
let page: Page

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await norvanta.start()
  // Changes of other devices are heard of from then on.
  await connectedComputer(person)
  page = await norvanta.window()
  await page.getByRole('menubar').getByRole('menuitem', { name: 'App Controls' }).click()
  await page.getByRole('main').getByRole('link', { name: 'My first controls' }).click()
})
afterEach(() => norvanta.uninstall())

test('Whoever types on while a slow cloud saves loses nothing, and neither does their other device', async () => {
  const name = page.getByRole('textbox', { name: 'App Name' })
  const saved = async () => (await person.profiles.getDeviceProfiles()).data?.[0]
  const profile = (await saved()) as ProfileUpdateModel & { id: string }
  const requests = () => norvanta.cloud.requestCounts[`/api/profiles/${profile.id}`] ?? 0
  /** Presses the button, and goes on when the cloud has what was there to save but doesn't answer yet. */
  const save = async () => {
    const before = requests()
    await page.getByRole('button', { name: 'Save and Finish' }).click()
    await eventually('A request', () => requests() > before)
  }
  const isSaved = (text: string) => expect.poll(async () => (await saved())?.name).toBe(text)
  // The page asks the cloud only once whether it may send something there.
  await name.fill('Letters')
  await save()
  await page.getByText('App controls saved.').waitFor()

  let answer = () => {}
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve
  })
  norvanta.cloud.delayAnswers(isAnswered)
  await name.fill('Letters to Mia')
  await save()
  await name.press('End')
  await page.keyboard.type(' and Jo')
  void person.profiles.updateProfile(profile.id, { ...profile, name: 'Notes' })
  // The answer is older than this news, and mustn't take its place.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('DEVICE_PROFILES'))).toContain('Notes')
  norvanta.cloud.delayAnswers(0)
  answer()
  const question = page.getByRole('dialog', { name: 'Changed on another device' })
  await question.waitFor()
  expect([await name.inputValue(), (await saved())?.name]).toEqual(['Letters to Mia and Jo', 'Notes'])
  await question.getByRole('button', { name: 'Keep my changes' }).click()
  await isSaved('Letters to Mia and Jo')
  await question.waitFor({ state: 'detached' })

  await norvanta.cloud.setReachable(false)
  await name.fill('Letters to all')
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Workspace' }).click()
  const leaving = page.getByRole('dialog', { name: 'You have unsaved changes.' })
  await leaving.getByRole('button', { name: 'Save and Exit' }).click()
  await page.getByText('Error saving app controls. Please try again.').waitFor()
  await leaving.waitFor({ state: 'detached' })
  expect(await name.inputValue()).toBe('Letters to all')
})

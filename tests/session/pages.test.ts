import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { reduceMotion } from '../design-system/movements.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page
let movements: () => Promise<string[]>
let landingPage: string

const signUpLink = () => page.getByRole('link', { name: 'Konto erstellen' })

beforeAll(async () => {
  norvanta = await Norvanta.install()
  await norvanta.start()
  page = await norvanta.window()
  movements = await reduceMotion(page)
  await chooseLargeGermanTexts(page)
  landingPage = page.url()
})
beforeEach(async () => {
  await norvanta.cloud.setReachable(true)
  await page.goto(landingPage)
  await signUpLink().waitFor()
})
afterAll(() => norvanta.uninstall())

test.each<[page: string, open: () => Promise<void>]>([
  ['The landing page', async () => undefined],
  [
    'The landing page without the cloud',
    async () => {
      await norvanta.cloud.setReachable(false)
      await signUpLink().click()
      await page.getByRole('alert').waitFor()
    },
  ],
  [
    'The page for a new account',
    async () => {
      await signUpLink().click()
      await page.locator('#email').waitFor()
    },
  ],
])('%s has room for large German texts, can be used by everybody and stands still', async (_name, open) => {
  await open()
  await expectRoomForEverybody(page)
  expect(await movements()).toEqual([])
})

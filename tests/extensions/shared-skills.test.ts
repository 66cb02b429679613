import { unzipSync, zipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  joinOrganization,
  makeOrganization,
  type Person,
  signUp,
} from '../../platform/cloud/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { ada, installSignedIn, type Norvanta, signIn, signOut } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page
let adaAtHome: Person

const benAccount = { email: 'ben@example.com', password: 'correct horse' }
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: typeof name === 'string' })
const card = (name: string) => page.getByRole('article').filter({ hasText: name })
const openSkills = async () => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions' }).click()
  await page.getByRole('link', { name: 'Skills', exact: true }).click()
}

/** Changes what Ada has shared, as from another computer of hers. */
const shareAgain = async (change: (skillMd: string) => string) => {
  const { skills } = adaAtHome
  const [entry] = (await skills.getMySkills()).data ?? []
  if (!entry?.organizationId) throw new Error('Nothing is shared')
  const { url = '' } = (await skills.getSkillPackageDownload(entry.id)).data ?? {}
  const files = unzipSync(new Uint8Array(await (await fetch(url)).arrayBuffer()))
  const text = change(new TextDecoder().decode(files['SKILL.md']))
  const archive = zipSync({ ...files, 'SKILL.md': new TextEncoder().encode(text) })
  await skills.uploadSkillPackage(entry.id, new File([archive], 'skill.zip'))
  await skills.publishSkill(entry.id, { organizationId: entry.organizationId })
}

beforeAll(async () => {
  ;({ norvanta, person: adaAtHome } = await installSignedIn())
  const { cloud } = norvanta
  const { organizationId } = await makeOrganization(cloud, adaAtHome, 'Riverside')
  await joinOrganization(cloud, adaAtHome, organizationId, await signUp(cloud, benAccount.email))
  await norvanta.start()
  page = await norvanta.window()
})
afterAll(() => norvanta?.uninstall())

test('A skill that somebody shares with their organization is installed, updated and withdrawn', {
  timeout: 300_000,
}, async () => {
  await openSkills()
  await button('Create skill').first().click()
  await page.getByLabel('Name').fill('weekly-letters')
  await page.getByLabel('Description').fill('Writes the letters of the week.')
  await page.getByRole('textbox', { name: /Instructions/ }).fill('Write the first version.')
  await button('Save').click()
  await card('weekly-letters').getByRole('button', { name: 'Share' }).click()
  await button('Publish').click()
  await page.getByText('“Weekly Letters” is shared with Riverside.').waitFor()
  await signOut(norvanta)

  await signIn(norvanta, benAccount)
  await openSkills()
  await card('Weekly Letters').getByRole('button', { name: 'Install' }).click()
  const opened = page.getByRole('dialog', { name: 'Weekly Letters' })
  await opened.getByText('Write the first version.').waitFor()
  await opened.getByText('Off', { exact: true }).click()
  await opened.getByRole('button', { name: 'Close' }).first().click()

  await shareAgain((text) => text.replace('first version', 'second version'))
  await page.getByRole('link', { name: 'Connectors' }).click()
  await page.getByRole('link', { name: 'Skills', exact: true }).click()
  await card('Weekly Letters').getByText('An updated version is available.').waitFor()
  await button('Sync').press('Enter')
  await card('Weekly Letters').getByText('An updated version is available.').waitFor({ state: 'detached' })
  // Whoever goes on by keyboard is still at the skill.
  await expect
    .poll(() => page.evaluate('document.activeElement.getAttribute("aria-label")'))
    .toBe('Weekly Letters')
  await page.keyboard.press('Enter')
  await opened.getByText('Write the second version.').waitFor()
  expect(await opened.getByRole('radio', { name: 'Off' }).isChecked()).toBe(true)
  await opened.getByRole('button', { name: 'Close' }).first().click()
  await signOut(norvanta)

  await signIn(norvanta, ada)
  await openSkills()
  await card('weekly-letters').getByRole('button', { name: 'Share' }).click()
  await button('Stop sharing').click()
  // The mouse of a program is too fast: that would count as a second press.
  await button('Stop sharing').press('Enter')
  await button('Stop sharing').waitFor({ state: 'detached' })
  expect((await adaAtHome.skills.getMySkills()).data).toMatchObject([{ organizationId: null }])
  await button('Cancel').click()

  await chooseLargeGermanTexts(page)
  await card('weekly-letters').getByRole('button', { name: 'Teilen' }).click()
  await page.getByText('Alle (öffentlicher Marktplatz)').click()
  await expectRoomForEverybody(page, '[role=dialog]')
  await button('Zur Prüfung einreichen').click()
  await card('weekly-letters').getByText('In Prüfung').waitFor()
  await card('weekly-letters').getByRole('button', { name: 'Teilen' }).click()
  await expectRoomForEverybody(page, '[role=dialog]')
})

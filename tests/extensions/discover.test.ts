import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ExtensionRegistration } from '#shared/cloud'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { installSignedIn, Microphone, type Norvanta, Speaker } from '../harness/index.ts'

let microphone: Microphone
let norvanta: Norvanta
let person: Person
let page: Page
/** Entries of the registry by their names. */
let offered: Record<string, ExtensionRegistration>

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta, person } = await installSignedIn({ env: microphone.env }))
  const lists = await Promise.all([person.skills.getPublicSkills(), person.connectors.getPublicMcpServers()])
  offered = Object.fromEntries(lists.flatMap(({ data }) => data ?? []).map((entry) => [entry.name, entry]))
  await norvanta.start()
  page = await norvanta.window()
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

const main = () => page.getByRole('main')
const dialog = () => page.getByRole('dialog')
const card = (title: string) => page.getByRole('article').filter({ hasText: title }).first()
const row = (name: string) => page.getByRole('listitem').filter({ hasText: name })
const openPage = (name: string) => main().getByRole('link', { name }).click()
const linkTo = (section: string, name: string) =>
  `norvanta://extensions?section=${section}&itemId=${offered[name]?.id}`

test('With the keyboard alone somebody finds a skill, rates and installs it, and takes it away again', async () => {
  const press = (name: string, role: 'button' | 'link' | 'radio' = 'button', key = 'Enter') =>
    page.getByRole(role, { name, exact: true }).first().press(key)
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions' }).press('Enter')
  await press('Meeting notes')
  await dialog().getByText('by Norvanta').waitFor()
  await press('Write a review')
  await press('4 stars', 'radio', 'Space')
  await press('Submit review')
  await page.getByText('Thanks for rating!').waitFor()
  await expect.poll(() => page.evaluate('document.activeElement.textContent')).toBe('Write a review')
  await dialog().getByRole('button', { name: 'Install' }).press('Enter')
  await dialog().getByText('Instructions (SKILL.md)').waitFor()
  expect((await person.skills.getSkillById(offered['meeting-notes']?.id ?? '')).data?.myRating).toBe(4)
  await page.keyboard.press('Escape')
  await dialog().waitFor({ state: 'detached' })

  await press('Installed', 'link')
  await row('Meeting notes').getByRole('radio', { name: 'Manual' }).press('ArrowLeft')
  await row('Meeting notes').getByRole('radio', { name: 'Auto', checked: true }).waitFor()
  await row('Meeting notes').getByRole('button', { name: 'Delete' }).press('Enter')
  await expect.poll(() => page.evaluate('document.activeElement.textContent')).toBe('No')
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  await page.getByText('You haven’t added any skills or connectors yet.').waitFor()
})

test('Somebody installs a connector by voice', async () => {
  const panel = await norvanta.window('/panel')
  const speaker = await Speaker.before(panel, microphone)
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('button', { name: 'Start Microphone' }).press('Enter')
  await page.bringToFront()
  await speaker.isUnderstoodAs('tap discover')
  await card('Everything').waitFor()
  await speaker.isUnderstoodAs('tap everything')
  await dialog().getByText('by Norvanta').waitFor()
  await speaker.isUnderstoodAs('click install')
  await dialog().getByText('How this server is used').waitFor()
  await speaker.isUnderstoodAs('tap close')
  await dialog().waitFor({ state: 'detached' })
  await panel.getByRole('button', { name: 'Stop Microphone' }).press('Enter')
})

test('A link shows an extension in an application that runs and in one that is only starting', async () => {
  await norvanta.openLink(linkTo('skills', 'plain-language'))
  await expect.poll(() => card('Plain language').locator(':focus').count()).toBe(1)
  await card('Plain language').getByRole('button', { name: 'Install' }).click()
  await page.getByRole('dialog', { name: 'Plain language' }).waitFor()
  await norvanta.openLink(linkTo('mcp', 'everything'))
  await dialog().getByText('How this server is used').waitFor()

  await norvanta.quit()
  await norvanta.start(linkTo('skills', 'plain-language'))
  page = await norvanta.window()
  await page.getByRole('dialog', { name: 'Plain language' }).waitFor()
  await page.keyboard.press('Escape')
})

test('Everybody can read and use the pages of the marketplace, whatever others write there', async () => {
  const markup = '<img src=x onerror="window.isTaken=true"><b>Bold</b>'
  await page.route('**/api/skill/featured*', async (route) => {
    const response = await route.fetch()
    const [first] = (await response.json()) as ExtensionRegistration[]
    const strange = {
      displayName: 'Schifffahrtsgesellschaft'.repeat(9),
      shortDescription: markup,
      iconUrl: 'https://nowhere.invalid/icon.png',
      averageRating: 4.26,
      ratingCount: 1234,
      organizationId: 'theirs',
      isOfficial: false,
    }
    const entries = Array.from({ length: 500 }, (_, id) => ({
      ...first,
      ...strange,
      id: `${id}`,
      name: `n${id}`,
    }))
    await route.fulfill({ response, json: entries })
  })
  await chooseLargeGermanTexts(page)
  await openPage('Entdecken')
  await card(markup).getByText('4,3').waitFor()
  await expectRoomForEverybody(page)
  // Of an organization that isn't theirs.
  await card(markup).getByRole('button').first().click()
  await dialog().getByText('Zugriff verweigert.').waitFor()
  await expectRoomForEverybody(page, '[role=dialog]')
  await page.keyboard.press('Escape')
  await card('E-Mail beantworten').getByRole('button', { name: 'E-Mail beantworten' }).click()
  await page.getByRole('button', { name: 'Bewertung schreiben' }).click()
  await page.getByRole('radio').first().waitFor()
  await expectRoomForEverybody(page, '[role=dialog]:has([role=radiogroup])')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await openPage('Installiert')
  await row('Plain language').waitFor()
  await expectRoomForEverybody(page)
  expect(await page.evaluate('window.isTaken')).toBeUndefined()
})

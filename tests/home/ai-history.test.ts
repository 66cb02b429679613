import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { getUserIdFromAccessToken } from '#shared/session'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { reduceMotion } from '../design-system/movements.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { writeHistory } from '../harness/history.ts'
import { ada, chooseFile, installSignedIn, type Norvanta, signIn, signOut, signUp } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page

const texts = [
  { title: 'Reply to the publisher about the cover sketches', taskType: 'generate' },
  { title: 'Offer for the natural history museum', taskType: 'translate', taskContext: 'English' },
  ...Array.from({ length: 21 }, (_, index) => ({ title: `Newsletter ${index + 1}`, taskType: 'rewrite' })),
]

beforeAll(async () => {
  const installed = await installSignedIn()
  norvanta = installed.norvanta
  const userId = getUserIdFromAccessToken(installed.person.accessToken) ?? ''
  await writeHistory(
    norvanta,
    userId,
    texts.map(({ title, ...metadata }) => ({ title, metadata: { schemaVersion: 1, ...metadata } })),
  )
  await norvanta.start()
  page = await norvanta.window()
})
afterAll(() => norvanta.uninstall())

const openHistory = () => page.getByRole('menuitem', { name: 'AI History' }).click()
const rows = () => page.getByRole('list', { name: 'AI History' }).getByRole('listitem')
const row = (title: string) => rows().filter({ hasText: title })
const button = (name: string) => page.getByRole('button', { name })

test('What was written is found again, opened, renamed, saved as a file and deleted', async () => {
  await openHistory()
  await expect.poll(() => rows().count()).toBe(20)
  await button('Next').click()
  await expect.poll(() => rows().count()).toBe(3)
  await rows().first().getByRole('link').click()
  await button('Rename').waitFor()
  await page.goBack()
  await expect.poll(() => rows().count()).toBe(3)

  await page.getByRole('searchbox').fill('museum')
  await expect.poll(() => rows().count()).toBe(1)
  await row('museum').getByRole('link').click()
  const answer = page.getByRole('article').last()
  await answer.getByText('Here it is.').waitFor()
  await page.getByText('Language').waitFor()

  await button('Rename').click()
  await page.getByLabel('Conversation title').fill('Museum, in English')
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: 'Museum, in English' }).waitFor()

  const file = join(norvanta.folder, 'museum.jsonl')
  const isExported = page.getByText('Run exported successfully.')
  await chooseFile(norvanta, file, () => button('Export run').click(), isExported)
  expect(JSON.parse(readFileSync(file, 'utf8')).title).toBe('Museum, in English')

  await button('Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await page.getByText('No results found').waitFor()
  await page.getByRole('searchbox').fill('')
  await expect.poll(() => rows().count()).toBe(20)
})

test('The history outlives a killed application', async () => {
  // Killed in the middle of a save, or just before or after it.
  await row('cover sketches').getByRole('button', { name: 'Add to favorites' }).click()
  await norvanta.quit('SIGKILL')
  await norvanta.start()
  page = await norvanta.window()
  await openHistory()
  await row('cover sketches').waitFor()
})

test('Two people at one computer never see each other’s history', async () => {
  await signOut(norvanta)
  await signUp(norvanta)
  await openHistory()
  await page.getByText('No AI History Yet').waitFor()
  await signOut(norvanta)
  await signIn(norvanta, ada)
  await openHistory()
  await row('cover sketches').waitFor()
})

test('The list and a session have room for large German texts, can be used by everybody and stand still', async () => {
  await chooseLargeGermanTexts(page)
  const movements = await reduceMotion(page)
  await page.getByRole('checkbox').first().check()
  await expectRoomForEverybody(page)
  await page.getByRole('list').getByRole('link', { name: 'cover sketches' }).click()
  await page.getByRole('article').last().waitFor()
  await expectRoomForEverybody(page)
  expect(await movements()).toEqual([])
})

import { chromium, type Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import type { Cloud } from '../../platform/cloud/index.ts'
import { signUp } from '../../platform/cloud/testing/index.ts'
import { installSignedIn, Norvanta, signIn } from '../harness/index.ts'

const machines: Norvanta[] = []
afterAll(() => Promise.all(machines.map((machine) => machine.uninstall())))

const card = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name })

/** Comes anew to the page of skills, which looks then for what has changed. */
const openSkills = async (page: Page) => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions', exact: true }).click()
  await page.getByRole('main').getByRole('link', { name: 'Discover' }).click()
  await page.getByRole('main').getByRole('link', { name: 'Skills', exact: true }).click()
}

/** Decides on the page of Norvanta's own people. */
const review = async ({ url }: Cloud, decision: 'Approve' | 'Ask for changes', note = '') => {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
  try {
    const page = await browser.newPage({ locale: 'en' })
    await page.goto(`${url}/review`)
    await page.getByRole('heading', { name: 'Weekly Report' }).first().waitFor()
    await page.getByLabel('Note to its author').first().fill(note)
    await page.getByRole('button', { name: decision }).click()
    await page.getByText('Nothing waits for a review.').waitFor()
  } finally {
    await browser.close()
  }
}

test('Everybody gets a skill once the reviewer is content with it, rates it, and gets the next version', async () => {
  const { norvanta, person: ada } = await installSignedIn()
  const { cloud } = norvanta
  machines.push(norvanta)
  await norvanta.start()
  const page = await norvanta.window()
  const write = (operation: 'create' | 'update', body: string) => {
    const skill = { id: 'weekly-report', name: 'weekly-report', description: 'Writes my weekly report', body }
    return page.evaluate(`norvanta.invoke('skills-${operation}', ${JSON.stringify(skill)})`)
  }
  const share = () => card(page, 'weekly-report').getByRole('button', { name: 'Share' }).click()

  await write('create', 'Count the hours.')
  await openSkills(page)
  await share()
  await page.getByRole('button', { name: 'Submit for review' }).click()
  await card(page, 'weekly-report').getByText('In review').waitFor()
  await review(cloud, 'Ask for changes', 'Whose hours?')

  await openSkills(page)
  await page.getByText('“Weekly Report” needs changes before it can be published.').waitFor()
  const [notice] = (await ada.account.getUserNotificationsUnread()).data ?? []
  expect(notice).toMatchObject({ notificationType: 'Warning', markdown: 'Whose hours?' })
  await write('update', 'Count the hours of the team.')
  await share()
  await page.getByRole('dialog').getByText('Whose hours?').waitFor()
  await page.getByRole('button', { name: 'Resubmit for review' }).click()
  await card(page, 'weekly-report').getByText('In review').waitFor()
  await review(cloud, 'Approve')
  await openSkills(page)
  await page.getByText('“Weekly Report” was approved and is now live in the marketplace.').waitFor()

  // Somebody who has never heard of Ada finds it on a computer of their own.
  const ben = { email: 'ben@example.com', password: 'correct horse' }
  await signUp(cloud, ben.email)
  const other = await Norvanta.install({ env: { NORVANTA_LOCAL_CLOUD_URL: cloud.url } })
  machines.push(other)
  await other.start()
  await signIn(other, ben)
  const bens = await other.window()
  await openSkills(bens)
  await bens.getByRole('searchbox').fill('weekly')
  await card(bens, 'Weekly Report').getByRole('button', { name: 'Install' }).click()
  const opened = bens.getByRole('dialog', { name: 'Weekly Report' })
  await opened.getByText('Count the hours of the team.').waitFor()
  await opened.getByRole('button', { name: 'Write a review' }).click()
  const rating = bens.getByRole('dialog', { name: 'Rate & review' })
  await rating.getByRole('radio', { name: '4' }).press('Space')
  await rating.getByRole('button', { name: 'Submit review' }).click()
  await bens.getByText('Thanks for rating!').waitFor()
  await opened.getByRole('button', { name: 'Close' }).first().click()
  expect((await ada.skills.getMySkills()).data).toMatchObject([{ averageRating: 4, installCount: 1 }])

  await write('update', 'Count the days of the team.')
  await share()
  await page.getByRole('button', { name: 'Submit for review' }).click()
  await card(page, 'weekly-report').getByText('In review').waitFor()
  await review(cloud, 'Approve')
  await openSkills(bens)
  await card(bens, 'Weekly Report').getByRole('button', { name: 'Sync' }).click()
  await card(bens, 'Weekly Report').getByRole('button', { name: 'Sync' }).waitFor({ state: 'detached' })
  await bens.getByRole('button', { name: 'Weekly Report' }).click()
  await opened.getByText('Count the days of the team.').waitFor()
})

import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ada, CloudPage, installSignedIn, type Norvanta, say, startAssistant, use } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page
/** The model thinks as long as this takes. */
let answered: Promise<void> = Promise.resolve()

beforeAll(async () => {
  ;({ norvanta } = await installSignedIn())
  await startAssistant(norvanta, async ({ last }) => {
    // The history knows a run from its first step on.
    if (last.includes('subject lines')) return use('get_running_app_names', {})
    await answered
    return say('That is done.')
  })
  page = await norvanta.window()
})
afterAll(() => norvanta.uninstall())

const goHome = () => page.getByRole('menubar').getByRole('menuitem', { name: 'Workspace' }).click()
const rows = (list: string) => page.getByRole('list', { name: list, exact: true }).getByRole('listitem')
const create = (what: 'projects' | 'scheduled-tasks', input: object) =>
  page.evaluate(`norvanta.invoke('${what}-create', ${JSON.stringify(input)})`)

test('People find their work on the home page: what is new, what goes on, and what was missed', async () => {
  await page.getByText('No projects yet.').waitFor()
  for (const name of ['Newsletter', 'Thesis', 'Moving', 'Recipes']) await create('projects', { name })
  await rows('Projects').filter({ hasText: 'Recipes' }).getByRole('link').click()

  let answer = () => {}
  answered = new Promise<void>((resolve) => {
    answer = resolve
  })
  const field = page.getByRole('textbox', { name: /What should we work on/ })
  await field.fill('Write three subject lines')
  await field.press('Enter')
  await page.waitForFunction(() => location.hash.includes('/chats/'))
  await goHome()
  const session = rows('Recent AI history').filter({ hasText: 'Write three subject lines' })
  await session.getByText('Live').waitFor()
  answer()
  await page.getByText('1 project has new results').waitFor()
  await session.getByText('Live').waitFor({ state: 'hidden' })
  await rows('Projects')
    .first()
    .filter({ hasText: /Recipes.*1 new/ })
    .waitFor()

  const input = { goal: 'Back up my photos', context: null, attachments: [], mode: 'auto' }
  await create('scheduled-tasks', {
    name: 'Photos',
    input: { ...input, selectedSkillIds: [], selectedMcpServerIds: [] },
    schedule: { kind: 'once', runAt: Date.now() - 3 * 60_000 },
  })
  const task = rows('Scheduled tasks').filter({ hasText: 'Photos' })
  await task.getByRole('button', { name: 'Run now' }).press('Enter')
  await task.getByText('Done').waitFor({ state: 'attached' })
  expect(await task.getByRole('button', { name: 'Run now' }).count()).toBe(0)
  await rows('Recent AI history').first().getByRole('link', { name: 'Back up my photos' }).press('Enter')
  await page.getByText('That is done.').waitFor()
})

test('While another device is controlled, the home page says what works there', async () => {
  const game = await CloudPage.open(norvanta, '/game', ada)
  try {
    await game.press('Add to my account')
    await game.page.getByText('Connected', { exact: true }).waitFor()
    await goHome()
    const choose = async (device: string) => {
      await page.getByRole('heading', { level: 1 }).getByRole('button').click()
      await page.getByRole('menuitemradio', { name: device }).click()
    }
    await choose('Practice game')
    await page.getByText('Create & Automate are unavailable for remote connections.').waitFor()
    await page.getByRole('button', { name: 'Quick actions' }).waitFor()
    expect(await page.getByRole('button', { name: 'Computer use' }).count()).toBe(0)
    expect(await page.getByRole('list', { name: 'Projects', exact: true }).count()).toBe(0)
    await choose('This computer')
    await rows('Projects').first().waitFor()
  } finally {
    await game.switchOff()
  }
})

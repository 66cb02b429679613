import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { userBucket } from '#main/node'
import type { ProfileUpdateModel } from '#shared/devices'
import { emptyProject } from '#shared/projects'
import { getUserIdFromAccessToken } from '#shared/session'
import { writeOwn } from '../../tests/harness/history.ts'
import { eventually, installSignedIn } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

const FEW = 100
const MANY = 10_000

/** Somebody who has as many macros, projects and skills, and never looked at them. */
const install = async (count: number) => {
  const { norvanta, person } = await installSignedIn()
  const userId = getUserIdFromAccessToken(person.accessToken) ?? ''
  const numbers = Array.from({ length: count }, (_, index) => index + 1)
  const time = Date.now()
  const project = (index: number) => ({
    ...emptyProject,
    id: `project-${index}`,
    userId,
    name: `Project ${index}`,
    createdAt: time - index,
    updatedAt: time - index,
  })
  await writeOwn(norvanta, 'projects', userId, numbers.map(project))
  for (const index of numbers) {
    const folder = join(norvanta.userData, 'skills', userBucket(userId), `skill-${index}`)
    mkdirSync(folder, { recursive: true })
    const texts = `---\nname: skill-${index}\ndescription: Writes letter ${index}\n---\n\nWrite it.\n`
    writeFileSync(join(folder, 'SKILL.md'), texts)
  }
  const [profile] = (await person.profiles.getDeviceProfiles()).data ?? []
  const macros = numbers.map((index) => ({
    name: index === FEW ? 'Sunday' : `Macro ${index}`,
    commands: [`greet person ${index}`],
    events: [{ eventType: 'Type', typedPhrase: `Dear ${index}` }],
  }))
  const configuration = { ...profile?.configuration, macros }
  await person.profiles.updateProfile(profile?.id ?? '', { ...profile, configuration } as ProfileUpdateModel)
  return { norvanta, editor: `/profiles/edit/${profile?.id}` }
}

interface Cost {
  /** How much is on the page. */
  readonly elements: number
  /** Processor time of its main thread, in ms: what else the machine does hardly counts. */
  readonly work: number
}

/** What a page has and does for something that somebody does with it, once it has read what it shows. */
const costOf = async (page: Page, act: () => Promise<unknown>): Promise<Cost> => {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const work = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    const secondsOf = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN
    // By such commands the tests look at the page, and the stand-in for the framework hands it thousands of records.
    return (secondsOf('TaskDuration') - secondsOf('DevToolsCommandDuration')) * 1000
  }
  let before = await work()
  await eventually('A page at rest', async () => {
    const then = before
    // The main process takes a second to put thousands of records together.
    await page.waitForTimeout(2000)
    before = await work()
    return before - then < 30
  })
  await act()
  await page.evaluate('new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))')
  const elements = await page.evaluate<number>("document.querySelectorAll('*').length")
  return { elements, work: (await work()) - before }
}

const ROUNDS = 3

/**
 * The cost of the cheapest of several rounds: in one of them the browser may tidy up its memory, or the page get news of
 * something else, which costs several times as much.
 */
const leastCostOf = async (
  page: Page,
  act: () => Promise<unknown>,
  goBack: () => Promise<unknown>,
): Promise<Cost> => {
  const costs: Cost[] = []
  for (let round = 0; round < ROUNDS; round++) {
    if (round > 0) await goBack()
    costs.push(await costOf(page, act))
  }
  return costs.reduce((least, cost) => (cost.work < least.work ? cost : least))
}

const places = ['projects', 'skills', 'app controls', 'macros', 'search for a macro'] as const

const measure = async (count: number): Promise<readonly Cost[]> => {
  const { norvanta, editor } = await install(count)
  try {
    await norvanta.start()
    const page = await norvanta.window()
    await page.locator('[id^="workspace-"]').first().waitFor()
    const panel = await norvanta.window('/panel')
    const go = (route: string, first: string) => () =>
      page
        .evaluate(`location.hash = '${route}'`)
        .then(() => page.getByRole('button', { name: first, exact: true }).waitFor())
    // The application has taken over what was there.
    await go('/projects', 'Project 1')()
    await go('/extensions/skills', 'skill-1')()
    const leave = () => page.evaluate("location.hash = '/support'")
    await leave()
    const pages = [
      await leastCostOf(page, go('/projects', 'Project 1'), leave),
      await leastCostOf(page, go('/extensions/skills', 'skill-1'), leave),
      await leastCostOf(page, go(editor, 'Macro 1'), leave),
    ]
    const button = (name: string) => panel.getByRole('button', { name, exact: true })
    const opened = await costOf(panel, async () => {
      await button('Expand').click()
      await button('Macro 1').waitFor()
    })
    await button('Search commands').click()
    const search = async () => {
      // However many there are, as many are found after each letter.
      await panel.keyboard.type('sunday')
      await button('Sunday').waitFor()
      await button('Macro 1').waitFor({ state: 'detached' })
    }
    const clear = async () => {
      await panel.keyboard.press('Control+A')
      await panel.keyboard.press('Backspace')
      await button('Macro 1').waitFor()
    }
    return [...pages, opened, await leastCostOf(panel, search, clear)]
  } finally {
    await norvanta.uninstall()
  }
}

export const longLists: Measurement = {
  name: 'long-lists',
  about: `What the pages of projects, skills and app controls and the panel do, and put on the screen, with ${MANY} entries`,
  unit: `times the same with ${FEW}`,
  goal: 1.5,
  async run() {
    const few = await measure(FEW)
    const many = await measure(MANY)
    const times = places.flatMap((_, index) =>
      (['elements', 'work'] as const).map((part) => (many[index]?.[part] ?? 0) / (few[index]?.[part] ?? 0)),
    )
    const work = places.map(
      (place, index) => `${place} ${many[index]?.work.toFixed(0)} beside ${few[index]?.work.toFixed(0)}`,
    )
    return { value: Math.max(...times), baseline: `ms of processor time: ${work.join(', ')}` }
  },
}

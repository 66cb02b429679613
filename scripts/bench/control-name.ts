import type { Page } from 'playwright-core'
import type { Macro } from '#shared/devices'
import { signUp } from '../../platform/cloud/testing/index.ts'
import type { Norvanta } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'
import { account, startNorvanta } from './running-norvanta.ts'

const CONTROLS = 500
const LETTERS = 30
const ROUNDS = 4

const controls = (count: number): Macro[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `control-${index}`,
    name: `Control ${index}`,
    commands: [`say ${index}`, `repeat ${index}`],
    events: [
      { eventType: 'KeyPress', keys: ['ctrl', 'a'] },
      { eventType: 'Type', typedPhrase: `Sentence number ${index}` },
    ],
  }))

/** Opens the first control of a profile that has so many, with the cursor in its name. */
const openName = async (page: Page, norvanta: Norvanta, count: number) => {
  const { profiles } = await signUp(norvanta.cloud, account.email)
  const { data } = await profiles.createProfile({
    name: `${count} controls`,
    description: '',
    profileType: 'Default',
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
    configuration: { macros: controls(count) },
  })
  await page.evaluate(`location.hash = '/profiles/edit/${data?.id}'`)
  await page.getByRole('heading', { name: `${count} controls`, level: 1 }).waitFor()
  await page.getByRole('button', { name: 'Control 0', exact: true }).click()
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await page.getByRole('textbox', { name: 'Control Name' }).and(page.locator(':focus')).waitFor()
}

/** How long the page works on one letter, in milliseconds. Waiting for the screen and for other programs doesn't count. */
const workPerLetter = async (page: Page): Promise<number> => {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const work = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1000
  }
  const isDrawn = () => page.evaluate('new Promise((done) => requestAnimationFrame(() => setTimeout(done)))')
  const rounds: number[] = []
  for (let round = 0; round <= ROUNDS; round++) {
    const before = await work()
    for (let letter = 0; letter < LETTERS; letter++) {
      await page.keyboard.press('a')
      await isDrawn()
    }
    // The first round warms up.
    if (round > 0) rounds.push(((await work()) - before) / LETTERS)
  }
  await session.detach()
  return Math.min(...rounds)
}

export const controlName: Measurement = {
  name: 'control-name',
  about: `A letter in a control's name among ${CONTROLS} controls, beside the same field alone`,
  unit: 'times',
  goal: 3,
  async run() {
    const norvanta = await startNorvanta({ phrase: 'jump', key: 'j' })
    try {
      const page = await norvanta.window()
      await openName(page, norvanta, 1)
      const alone = await workPerLetter(page)
      await page.getByRole('menubar').getByRole('menuitem', { name: 'App Controls' }).click()
      await page.getByRole('button', { name: 'Exit without saving' }).click()
      await openName(page, norvanta, CONTROLS)
      const among = await workPerLetter(page)
      return { value: among / alone, baseline: `${among.toFixed(1)} ms beside ${alone.toFixed(1)} ms` }
    } finally {
      await norvanta.uninstall()
    }
  },
}

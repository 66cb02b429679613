import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { exampleTours, TourOrder } from '#shared/tours'
import {
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  openLetter,
  Speaker,
} from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let main: Page
let panel: Page
let speaker: Speaker

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  const machine = await installSignedIn({ env: microphone.env })
  norvanta = machine.norvanta
  await machine.person.account.updateUserPreferences({
    isWarningConflictIndicatorsOptOut: false,
    featureFlags: ['enableCameraControls'],
  })
  await norvanta.start()
  main = await norvanta.window()
  panel = await norvanta.window('/panel')
  speaker = await Speaker.before(panel, microphone)
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

/** Has both windows hear of a tour, as if the other one had begun it. */
const start = async (tourKey: string) => {
  const step = JSON.stringify({ initiator: 'journey', tourKey, stepIndex: 0 })
  for (const page of [main, panel]) await page.evaluate(`norvanta.send('tourStarted', ${step})`)
}

/** The step that is shown, in whichever window it is. */
const shownStep = async (): Promise<{ tip: Locator; step: number; total: number } | undefined> => {
  for (const page of [panel, main]) {
    const tip = page
      .getByRole('dialog')
      .filter({ hasText: /Step \d+ of \d+/ })
      .filter({ hasNotText: 'Please check the panel' })
    // It may go at any moment, and whoever asks it for its text would wait for the next one.
    const [text = ''] = await tip.allInnerTexts()
    const [, step, total] = /Step (\d+) of (\d+)/.exec(text) ?? []
    if (step) return { tip, step: Number(step), total: Number(total) }
  }
  return undefined
}
const stepIs = (number: number) =>
  eventually(`Step ${number}`, async () => {
    const shown = await shownStep()
    return shown?.step === number ? shown : undefined
  })

/** What the last tour has opened stands in the way. */
const goHome = () => main.evaluate("location.hash = '/'")

test('Somebody finds an example, tries it, and hears in the main window where it goes on', async () => {
  await goHome()
  await main.getByRole('menuitem', { name: 'Explore' }).click()
  await main.getByRole('searchbox').fill('slack')
  const example = main.getByRole('article')
  await expect.poll(() => example.count()).toBe(1)
  await example.getByRole('button', { name: 'Try it now' }).press('Enter')
  const status = main.getByRole('dialog', { name: 'Please check the panel for more information.' })
  await status.getByText('Step 1 of 7').waitFor()
  await stepIs(1)
  expect(await panel.evaluate('document.hasFocus()'), 'the keyboard goes along').toBe(true)
  await norvanta.onScreen('xdotool', 'key', 'Tab')
  await status.getByRole('button', { name: 'Skip Tour' }).press('Enter')
  await expect.poll(shownStep).toBeUndefined()
})

test.each([...TourOrder, ...exampleTours])(
  'The tour "%s" finds what each of its steps is about',
  async (key) => {
    await start(key)
    const { total } = await stepIs(1)
    for (let step = 1; step < total; step++) {
      const { tip } = await stepIs(step)
      await tip.getByRole('button', { name: /Next|Start Tour/ }).click()
    }
    for (let step = total; step > 1; step--)
      await (await stepIs(step)).tip.getByRole('button', { name: 'Back' }).click()
    const { tip } = await stepIs(1)
    await tip.getByRole('button', { name: 'Skip Tour' }).click()
    await expect.poll(shownStep).toBeUndefined()
  },
)

test('A tour by voice alone leads to words in another program, which keeps the keyboard', async () => {
  for (const name of ['Expand', 'Start Microphone']) {
    const button = panel.getByRole('button', { name })
    if (await button.isVisible()) await button.press('Enter')
  }
  const letter = await openLetter(norvanta)
  // A window of ours may still be on its way to the front, and people go on to their program again then.
  await eventually('The keyboard in the program', async () => {
    await norvanta.onScreen('xdotool', 'search', '--class', 'xterm', 'windowactivate')
    await new Promise((resolve) => setTimeout(resolve, 1000))
    return (await norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')).trim() === 'Letter'
  })
  await norvanta.isInFront('xterm')
  await start('dictation')
  const hear = (text: string) => speaker.isUnderstoodAs(text)
  await stepIs(1)
  for (const [said, step] of [
    ['tap start tour', 2],
    ['tap next', 3],
    ['tap back', 2],
    ['tap next', 3],
    ['tap next', 4],
    ['start dictation', 5],
    ['dear robin', 6],
    ['stop dictation', 7],
    ['tap next', 8],
  ] as const) {
    await hear(said)
    await stepIs(step)
  }
  await eventually('The words in the program', () => /dear robin/i.test(letter.text()))
  expect(letter.text()).not.toMatch(/tap|next|stop/)
  await hear('tap finish tour')
  await expect.poll(shownStep).toBeUndefined()
})

test('A tour outlives a crash of the panel’s page', async () => {
  await start('microphone')
  const press = async (step: number) =>
    (await stepIs(step)).tip.getByRole('button', { name: /Next|Start Tour/ }).click()
  await press(1)
  await press(2)
  await stepIs(3)
  panel = await norvanta.losePage(panel, '/panel')
  main = await norvanta.window()
  await panel.getByRole('button', { name: 'Expand' }).or(panel.getByText('Step 3 of 5')).first().waitFor()
  const { tip } = await stepIs(3)
  await tip.getByRole('button', { name: 'Skip Tour' }).click()
  await expect.poll(shownStep).toBeUndefined()
})

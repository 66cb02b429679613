import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { exampleTours, TourOrder } from '#shared/tours'
import { eventually, installSignedIn, Microphone, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let main: Page
let panel: Page

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  const machine = await installSignedIn({ env: microphone.env })
  norvanta = machine.norvanta
  await machine.person.account.updateUserPreferences({ featureFlags: ['enableCameraControls'] } as never)
  await norvanta.start()
  main = await norvanta.window()
  panel = await norvanta.window('/panel')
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
const shownStep = async () => {
  for (const page of [panel, main]) {
    const tip = page
      .getByRole('dialog')
      .filter({ hasText: /Step \d+ of \d+/ })
      .filter({ hasNotText: 'Please check the panel' })
    if (await tip.isVisible()) {
      const [, step, total] = /Step (\d+) of (\d+)/.exec(await tip.innerText()) ?? []
      return { tip, step: Number(step), total: Number(total) }
    }
  }
}
const stepIs = (number: number) =>
  eventually(`Step ${number}`, async () => {
    const shown = await shownStep()
    return shown?.step === number ? shown : undefined
  })

test.each([...TourOrder, ...exampleTours])(
  'The tour "%s" finds what each of its steps is about',
  async (key) => {
    await start(key)
    const { total } = await stepIs(1)
    for (let step = 1; step < total; step++) {
      const { tip } = await stepIs(step)
      console.log(key, step, (await tip.innerText()).replaceAll('\n', ' | '))
      await panel.screenshot({ path: `/tmp/w/tt/shots/${key}-${step}-panel.png` })
      await main.screenshot({ path: `/tmp/w/tt/shots/${key}-${step}-main.png` })
      await tip.getByRole('button', { name: /Next|Start Tour/ }).press('Enter')
    }
    for (let step = total; step > 1; step--)
      await (await stepIs(step)).tip.getByRole('button', { name: 'Back' }).press('Enter')
    const { tip } = await stepIs(1)
    await tip.getByRole('button', { name: 'Skip Tour' }).press('Enter')
    await expect.poll(shownStep).toBeUndefined()
  },
)

import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta

beforeEach(async () => {
  ;({ norvanta } = await installSignedIn())
  await norvanta.start()
})
afterEach(() => norvanta.uninstall())

const sizeOf = (window: Page) => window.evaluate(() => getComputedStyle(document.documentElement).fontSize)
const expectSizeEverywhere = async (size: string) => {
  for (const address of [undefined, '/panel'])
    await expect.poll(async () => sizeOf(await norvanta.window(address)), { timeout: 30_000 }).toBe(size)
}

test('A setting found by its words counts in every window, also after the application was killed', async () => {
  await expectSizeEverywhere('16px')
  const window = await norvanta.window()
  await window.getByRole('menuitem', { name: 'Settings' }).click()
  await window.getByRole('searchbox', { name: 'Search' }).fill('text size')
  await window.getByRole('slider', { name: 'Text Size' }).press('End')
  await expectSizeEverywhere('20px')

  await norvanta.quit('SIGKILL')
  await norvanta.start()
  await (await norvanta.window()).getByRole('heading', { name: 'Workspace' }).waitFor()
  await expectSizeEverywhere('20px')
})

import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'

/** Opens the page of the features, and finds there the switch of the server. */
export const findSwitch = async (page: Page): Promise<Locator> => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions' }).click()
  await page.getByRole('main').getByRole('link', { name: 'Norvanta features' }).click()
  return page.getByRole('switch', { name: 'Enable', description: 'Automate HTTP Server' })
}

/** Reads on the page of the features how programs reach the assistant. */
export const connect = async (page: Page): Promise<{ readonly address: string; readonly key: string }> => {
  await page.getByRole('button', { name: 'Automate HTTP Server', exact: true }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByText('Running', { exact: true }).waitFor()
  await page.getByRole('button', { name: 'Show', exact: true }).click()
  const key = (await dialog.locator('code').textContent()) ?? ''
  expect(key).toMatch(/^[\w-]{43}$/)
  const address = /http:\/\/127\.0\.0\.1:\d+/.exec((await dialog.textContent()) ?? '')?.[0] ?? ''
  return { address, key }
}

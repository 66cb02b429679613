import type { Page } from 'playwright-core'
import { expect } from 'vitest'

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

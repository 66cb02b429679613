import type { Page } from 'playwright-core'

/** Chooses the longest texts that there are, over the account menu, which is there with and without an account. */
export const chooseLargeGermanTexts = async (page: Page): Promise<void> => {
  await page.getByRole('button', { name: 'User Menu' }).click()
  await page.getByRole('slider', { name: 'Text Size' }).press('End')
  await page.getByRole('menuitem', { name: 'Language' }).click()
  await page.getByRole('button', { name: 'Display Language' }).click()
  await page.getByRole('option', { name: 'Deutsch' }).click()
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

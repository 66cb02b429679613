import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TAVICOR_REFRESH_TOKEN_STORE } from '#shared/session'
import { ada, eventually, installSignedIn, signOut } from '../harness/index.ts'

/** What a window would store when it starts now. */
const keptTokens = (window: Page) => window.evaluate("norvanta.invoke('session-kept-tokens')")

test('A sign-out lasts, also when the panel is just starting after a time without the cloud', async () => {
  const { norvanta } = await installSignedIn()
  try {
    // Until somebody has renewed the tokens, those of the last run count.
    await norvanta.cloud.setReachable(false)
    await norvanta.start()
    const page = await norvanta.window()
    await page.getByRole('heading', { name: 'Workspace' }).waitFor()
    const panel = await norvanta.window('/panel')
    expect(await keptTokens(page)).toHaveProperty('refreshToken')
    expect(await keptTokens(panel), 'for a window that may store them after the sign-out').toBeNull()

    await panel.reload({ waitUntil: 'commit' })
    await norvanta.cloud.setReachable(true)
    await signOut(norvanta)
    await eventually('The end of the panel', () => panel.isClosed())
    await page.reload()
    const landing = () => page.getByRole('link', { name: 'Create Account' }).waitFor()
    await landing()
    expect(await page.evaluate((key) => localStorage.getItem(key), TAVICOR_REFRESH_TOKEN_STORE)).toBeNull()

    await norvanta.quit()
    const files = join(norvanta.userData, 'Chromium/Default/Local Storage/leveldb')
    const left = readdirSync(files).filter((name) => readFileSync(join(files, name)).includes(ada.email))
    expect(left, 'files that still name the person').toEqual([])
    await norvanta.start()
    await (await norvanta.window()).getByRole('link', { name: 'Create Account' }).waitFor()
  } finally {
    await norvanta.uninstall()
  }
})

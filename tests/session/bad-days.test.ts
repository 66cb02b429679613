import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { signInPages } from '#shared/cloud'
import { createAccount, Norvanta, signUp } from '../harness/index.ts'

/** Longer than anybody waits. */
const NEVER_MS = 600_000

const withNorvanta = async (journey: (norvanta: Norvanta, page: Page) => Promise<void>) => {
  const norvanta = await Norvanta.install()
  try {
    await norvanta.start()
    await journey(norvanta, await norvanta.window())
  } finally {
    await norvanta.uninstall()
  }
}

test.concurrent('Who wants to sign in gets the page, or learns why not and can try again', ({ expect }) =>
  withNorvanta(async (norvanta, page) => {
    const { cloud } = norvanta
    const signInLink = page.getByRole('link', { name: 'Sign In' })
    const expectNotice = async () => {
      await page.getByRole('alert').getByText("Couldn't reach the Norvanta sign-in page").waitFor()
      await signInLink.waitFor()
    }
    await signInLink.waitFor()
    await cloud.setReachable(false)
    await signInLink.click()
    await expectNotice()

    await cloud.setReachable(true)
    cloud.delayAnswers(NEVER_MS)
    await signInLink.click()
    await expectNotice()

    // The page comes, and what it sends is taken, but nothing after that.
    cloud.delayAnswers(2000)
    await createAccount(norvanta)
    await expect.poll(() => cloud.requestCounts[signInPages.signUp]).toBe(2)
    cloud.delayAnswers(NEVER_MS)
    await page.getByRole('alert').getByText('There was an error signing you in').waitFor()
    await signInLink.waitFor()
  }))

test.concurrent('Who is signed in comes to their pages, however the cloud is', () =>
  withNorvanta(async (norvanta, page) => {
    const { cloud } = norvanta
    const home = page.getByRole('heading', { name: 'Workspace' })
    cloud.delayAnswers(1000)
    await signUp(norvanta, 'Robin')
    await home.waitFor()

    for (const spoil of [() => cloud.delayAnswers(NEVER_MS), () => cloud.setReachable(false)]) {
      await spoil()
      await page.reload()
      await home.waitFor()
    }
  }))

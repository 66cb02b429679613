import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import axe from 'axe-core'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { localClient, outsidePagePaths } from '#shared/config'
import { removeFolder } from '#shared/lib/testing'
import { LocalServer } from '../http/index.ts'
import { type Cloud, startCloud } from '../index.ts'
import { findInvitation, signUp } from '../testing/index.ts'

const dataFolder = mkdtempSync(join(tmpdir(), 'cloud-pages-'))
let cloud: Cloud
let browser: Browser

beforeAll(async () => {
  cloud = await startCloud({ port: 0, dataFolder })
  browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
})

afterAll(async () => {
  await browser?.close()
  await cloud.close()
  removeFolder(dataFolder)
})

const linkTo = (page: string) =>
  `${cloud.url}${page}?client_id=${localClient.clientId}&redirect_uri=norvanta://authcallback`

const faultsOf = async (page: Page): Promise<string[]> => {
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate<axe.AxeResults>('axe.run()')
  return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join()}`)
}

test('somebody makes an account with the keyboard alone and is sent back to the application', async () => {
  const page = await browser.newPage()
  const { keyboard } = page
  await page.goto(linkTo('/signup/v2'))
  // The browser puts the caret there with its first picture.
  await page.locator('#email:focus').waitFor()
  await keyboard.type('ada@example')
  await keyboard.press('Enter')
  await page.waitForSelector('.error')
  const focused = page.locator(':focus')
  expect(await focused.getAttribute('id')).toBe('email')
  expect(await focused.getAttribute('aria-invalid')).toBe('true')

  // The caret stands where the text ends, once the page's own script has run.
  await page.waitForLoadState()
  await keyboard.type('.com')
  expect(await focused.getAttribute('aria-invalid')).toBeNull()
  expect(await page.locator('#email-note.error').count()).toBe(0)
  await keyboard.press('Tab')
  await keyboard.press('Tab')
  await keyboard.type('correct horse')
  await keyboard.press('Tab')
  await keyboard.press('Space')
  expect(await page.locator('#password').getAttribute('type')).toBe('text')
  const sent = page.waitForResponse((response) => response.request().method() === 'POST')
  const returned = page.waitForEvent('requestfailed', (request) => request.url().startsWith('norvanta:'))
  await keyboard.press('Enter')
  expect((await sent).status()).toBe(302)
  // The page's own policy lets the way back pass; only this browser knows nobody who takes it.
  expect((await returned).url()).toContain('norvanta://authcallback?code=')
  await page.close()
})

test.each(['light', 'dark'] as const)(
  'the %s pages have no accessibility faults and fit a small window',
  async (colorScheme) => {
    const page = await browser.newPage({ colorScheme, viewport: { width: 320, height: 480 } })
    for (const path of ['/signin', '/signup/v2']) {
      await page.goto(linkTo(path))
      expect(await faultsOf(page), path).toEqual([])
      await page.click('button')
      await page.waitForSelector('.error')
      expect(await faultsOf(page), `${path} with errors`).toEqual([])
      expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(320)
    }
    await page.close()
  },
)

test('each outside page of the product has one in its place', async () => {
  for (const path of Object.values(outsidePagePaths)) {
    const response = await fetch(cloud.url + path)
    expect([response.status, await response.text()], path).toEqual([
      200,
      expect.stringContaining('NORVANTA_'),
    ])
  }
})

test.each(['/', '/support'])('%s tells people what to try, and leads to the remote control', async (path) => {
  const page = await browser.newPage({ locale: 'de', viewport: { width: 320, height: 480 } })
  await page.goto(cloud.url + path)
  expect(await page.locator('li').first().textContent()).toBe('sag hallo')
  expect(await faultsOf(page)).toEqual([])
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(320)
  await page.click('text=Ihre Computer von hier aus steuern')
  await page.waitForURL(`${cloud.url}/remote`)
  await page.close()
})

test.each([
  ['profileshare/copy/a%22%3E%2Fb', 'In Norvanta öffnen'],
  ['org-invite?code=a%22%3E%0Ab', 'In Norvanta öffnen'],
  // The answer of a sign-in to a service of others.
  ['app/open?code=a%22%3E%0Ab&state=1', 'Norvanta öffnen'],
])('%s leads into the application, whatever somebody puts into it', async (rest, name) => {
  const page = await browser.newPage({ locale: 'de', viewport: { width: 320, height: 480 } })
  await page.goto(`${cloud.url}/${rest}`)
  const way = page.getByRole('link', { name })
  expect(await way.getAttribute('href')).toBe(`norvanta://${rest}`)
  expect(await faultsOf(page)).toEqual([])
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(320)
  await page.close()
})

test('an organization is made for somebody, and the pages around it can be used by everybody', async () => {
  const page = await browser.newPage({ viewport: { width: 320, height: 480 } })
  await page.goto(`${cloud.url}/mailbox`)
  expect(await faultsOf(page)).toEqual([])
  await page.goto(`${cloud.url}/organizations/new`)
  await page.getByLabel('Name').fill('Riverside <School>')
  await page.getByRole('button').click()
  await page.getByText('Nobody has an account').waitFor()
  expect(await faultsOf(page)).toEqual([])
  await signUp(cloud, 'owner@example.com')
  await page.getByLabel('Email').fill('owner@example.com')
  await page.getByRole('button').click()
  await page.getByRole('heading', { name: 'Riverside <School> is ready' }).waitFor()
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(320)
  await page.close()
})

test('people without an organization get an invitation from the one that is there', async () => {
  const page = await browser.newPage({ viewport: { width: 320, height: 480 } })
  await page.goto(`${cloud.url}/organizations/join`)
  await page.getByRole('button', { name: 'Invite me' }).click()
  await page.getByText('Enter a complete email address').waitFor()
  expect(await faultsOf(page)).toEqual([])
  for (const name of ['joan', 'joan', 'an']) {
    await page.goto(`${cloud.url}/organizations/join`)
    await page.getByLabel('Your email').fill(`${name}@example.com`)
    await page.getByRole('button', { name: 'Invite me' }).click()
    await page.getByRole('heading', { name: 'Robin invites you to Riverside Workshop' }).first().waitFor()
  }
  const joan = await signUp(cloud, 'joan@example.com')
  const link = (await findInvitation(cloud, 'joan@example.com')) ?? 'none:'
  const { data } = await joan.organizations.acceptInvite(new URL(link).searchParams.get('code') ?? '')
  const shared = await joan.skills.getOrganizationSkills(data?.organizationId ?? '')
  expect(shared.data).toMatchObject([{ name: 'house-style', version: 1 }])
  await page.close()
})

test('a reviewer reads what waits, and decides with the keyboard alone', async () => {
  const author = await signUp(cloud, 'author@example.com')
  const { data } = await author.connectors.createMcpServer({
    name: 'library',
    displayName: 'Library <b>of the town</b>',
    shortDescription: 'Finds books',
    description: 'Finds books in the town’s library.',
    transportType: 'Http',
    serverUrl: 'https://library.example/mcp',
    authType: 'None',
  })
  await author.connectors.submitMcpServerForReview(data?.id ?? '')
  const page = await browser.newPage({ viewport: { width: 320, height: 480 } })
  await page.goto(`${cloud.url}/review`)
  await page.getByRole('heading', { name: 'Library <b>of the town</b>' }).waitFor()
  await page.getByText('https://library.example/mcp').waitFor()
  const ask = page.getByRole('button', { name: 'Ask for changes' })
  await ask.press('Enter')
  await page.getByText('Write what should change.').waitFor()
  expect(await faultsOf(page)).toEqual([])
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(320)
  await page.keyboard.type('Whose is it?')
  await ask.press('Enter')
  await page.getByText('Nothing waits for a review.').waitFor()
  const { data: reviewed } = await author.connectors.getMcpServerById(data?.id ?? '')
  expect(reviewed).toMatchObject({ publicationStatus: 'Rejected', lastReviewNotes: 'Whose is it?' })
  await page.close()
})

test("the application's page may call the API from its own origin", async () => {
  const page = await browser.newPage()
  const application = new LocalServer(0, { answer: async () => ({ status: 200, body: '' }) })
  await application.open()
  await page.goto(application.url)
  const answer = await page.evaluate(async (address) => {
    const headers = {
      'Access-Control-Allow-Origin': '*',
      Authorization: 'Bearer token',
      'Content-Type': 'application/json',
    }
    const response = await fetch(address, { method: 'POST', headers, body: '{}' })
    return [response.status, await response.json()]
  }, `${cloud.url}/api/token/refresh`)
  expect(answer).toEqual([400, ['The request is incomplete.']])
  await page.close()
  await application.close()
})

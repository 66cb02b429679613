import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { OutputRequest } from '#shared/outputs'
import { signUp as makeAccount } from '../../platform/cloud/testing/index.ts'
import {
  eventually,
  installSignedIn,
  type Norvanta,
  signIn,
  signOut,
  takesKeysIn,
  takesKeysInPanel,
} from '../harness/index.ts'

const ben = { email: 'ben@example.com', password: 'correct horse' }

let norvanta: Norvanta
/** A web site that gives each browser a number, and greets it by that. */
let visitors: number
const site = createServer(({ url, headers }, response) => {
  if (url === '/editor') {
    const other = `http://localhost:${(site.address() as AddressInfo).port}/first`
    response.setHeader('content-type', 'text/html')
    response.end(`<title>Editor</title><h1>Editor</h1><iframe src="${other}"></iframe>`)
    return
  }
  const visitor = /visitor=(\d+)/.exec(headers.cookie ?? '')?.[1] ?? `${++visitors}`
  response.setHeader('set-cookie', `visitor=${visitor}; max-age=10000`)
  response.setHeader('content-type', 'text/html')
  response.end(`<title>Site ${url}</title><h1>Hello, visitor ${visitor}</h1>
    <input aria-label="Name" autofocus> <a href="/second">Read on</a> <a href="/third" target="_blank">More</a>`)
})

beforeEach(async () => {
  visitors = 0
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  ;({ norvanta } = await installSignedIn())
  // There is something to listen with.
  await norvanta.start('--use-fake-device-for-media-stream')
})
afterEach(async () => {
  await norvanta.uninstall()
  site.close()
})

/** What somebody writes into the address bar, who leaves out what goes without saying. */
const address = () => `127.0.0.1:${(site.address() as AddressInfo).port}`
const press = (...keys: string[]) => norvanta.onScreen('xdotool', 'key', ...keys)
const type = (text: string) => norvanta.onScreen('xdotool', 'type', text)
/** Goes through the menu that opens now, and chooses what it comes to. */
const choose = async (...keys: string[]) => {
  await eventually('A menu', () =>
    norvanta.onScreen('xdotool', 'search', '--onlyvisible', '--class', '^jgmenu$').catch(() => ''),
  )
  await press(...keys, 'Return')
}

/** What is typed arrives in a field of this page, or of the strip. */
const isTyping = (page: Page) =>
  page.waitForFunction(() => document.hasFocus() && document.activeElement instanceof HTMLInputElement)

/** Opens the browser from the panel, and gives its strip of tabs. */
const openBrowser = async (): Promise<Page> => {
  const panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('button', { name: 'Show hidden browser' }).click()
  const strip = await norvanta.window('/browser-window')
  await isTyping(strip)
  await eventually('The keyboard for the browser', () => takesKeysIn(norvanta, 'Norvanta Browser'))
  return strip
}
/** The browser gives a page no keys before something of it can be seen. */
const isSeen = (page: Page) => page.waitForFunction(() => performance.getEntriesByType('paint').length > 0)
const visit = async (path: string): Promise<Page> => {
  await type(`${address()}${path}`)
  await press('Return')
  const page = await norvanta.window(path)
  await page.getByRole('heading').waitFor()
  await isSeen(page)
  return page
}

test('Somebody browses by keyboard and mouse', async () => {
  const strip = await openBrowser()
  const tabs = strip.getByRole('tab')
  const isActive = (name: string) => strip.getByRole('tab', { name, selected: true }).waitFor()
  const first = await visit('/first')
  await isActive('Site /first')
  await isTyping(first)
  await type('A')
  await press('alt+p')
  await eventually('The keyboard for the panel', () => takesKeysInPanel(norvanta))
  await press('alt+p')
  await isTyping(first)
  await type('da')
  await eventually(
    'The name is in the page, also after a look at the panel',
    async () => (await first.getByLabel('Name').inputValue()) === 'Ada',
  )
  const panel = await norvanta.window('/panel')
  await press('ctrl+a')
  await eventually(
    'What they have marked there is what a text is about',
    async () => (await panel.evaluate(`norvanta.invoke('accessibility-selected-text')`)) === 'Ada',
  )
  await press('End')
  await panel.evaluate(`norvanta.send('accessibility-initialize')`)
  const say = (text: string) => {
    const request: OutputRequest = { type: 'type-if-focused', text, appliesDictationCorrections: false }
    return panel.evaluate(`norvanta.invoke('output-perform', ${JSON.stringify(request)})`)
  }
  await eventually('What they say is typed there, too', async () => {
    await say(' Byron')
    return (await first.getByLabel('Name').inputValue()).startsWith('Ada Byron')
  })
  await press('alt+p')
  await eventually('The keyboard for the panel', () => takesKeysInPanel(norvanta))
  await type('say hello')
  await press('Return')
  await eventually('What they write in the panel acts there, and in no other program', async () =>
    (await first.getByLabel('Name').inputValue()).includes('I wrote this'),
  )

  await first.getByRole('link', { name: 'Read on' }).click()
  await isActive('Site /second')
  await eventually('What stands above the page is pressed by its name', async () => {
    await panel.evaluate(
      `norvanta.send('accessibility-click', { names: ['back'], highlightOnConflict: false })`,
    )
    return strip.getByRole('tab', { name: 'Site /first', selected: true }).isVisible()
  })
  // Forward, Reload, Open link in new tab
  await first.getByRole('link', { name: 'More' }).click({ button: 'right' })
  await choose('Down', 'Down')
  await isActive('Site /third')

  await press('ctrl+t')
  await isActive('Home')
  await isTyping(strip)
  await press('ctrl+l')
  await strip
    .getByRole('textbox', { name: 'Search Google or type a URL', exact: true, includeHidden: true })
    .and(strip.locator(':focus'))
    .waitFor()
  await type('good tea')
  await press('Return')
  await isActive('good tea – Practice search')
  await isSeen(await norvanta.window('/search'))
  await press('ctrl+Tab')
  await isActive('Site /first')
  await press('ctrl+w')
  await eventually('Two tabs are left', async () => (await tabs.count()) === 2)
  await tabs.first().click()
  await isActive('Site /third')
  await tabs.last().click({ button: 'right' })
  // Close other tabs
  await choose('End')
  await isActive('good tea – Practice search')
  await expect.poll(() => tabs.count()).toBe(1)

  await press('ctrl+t')
  await isActive('Home')
  await isTyping(strip)
  const field = (await visit('/editor')).frameLocator('iframe').getByLabel('Name')
  await field.click()
  await eventually('What they say is typed into a part that comes from another site', async () => {
    await say('Ada')
    return (await field.inputValue()).startsWith('Ada')
  })
  await press('ctrl+w')
  await isActive('good tea – Practice search')

  const call = (name: string, value: unknown) =>
    panel.evaluate(`norvanta.invoke('browser-automation-${name}', ${JSON.stringify(value)})`)
  const { tabId } = (await call('open', { url: `http://${address()}/fourth` })) as { tabId: string }
  await eventually('The assistant reads a page beside them', async () => {
    const { text } = (await call('text', tabId).catch(() => ({ text: '' }))) as { text: string }
    return text.includes('Hello')
  })
  await isActive('good tea – Practice search')
})

test('A web page gets no microphone, no file and nothing of Norvanta', async () => {
  const strip = await openBrowser()
  const page = await visit('/first')
  const listen = () => navigator.mediaDevices.getUserMedia({ audio: true }).then(() => 'heard', String)
  await expect(page.evaluate(listen)).resolves.toMatch(/^NotAllowedError/)
  for (const url of ['file:///etc/passwd', 'norvanta-app://app/', 'norvanta://authcallback?code=1']) {
    await page.evaluate((target) => {
      open(target)
      location.href = target
    }, url)
  }
  await page.getByRole('link', { name: 'Read on' }).click()
  await strip.getByRole('tab', { name: 'Site /second' }).waitFor()
  expect(await strip.getByRole('tab').count()).toBe(1)
  expect(await page.evaluate(() => 'norvanta' in window)).toBe(false)
})

test('People who share a computer share nothing that web sites know of them', async () => {
  const greeting = async () => {
    await openBrowser()
    return (await visit('/first')).getByRole('heading').textContent()
  }
  expect(await greeting()).toBe('Hello, visitor 1')
  await makeAccount(norvanta.cloud, ben.email)
  await signOut(norvanta)
  await signIn(norvanta, ben)
  expect(await greeting()).toBe('Hello, visitor 2')

  await norvanta.quit()
  await norvanta.start()
  expect(await greeting()).toBe('Hello, visitor 2')

  const strip = await norvanta.window('/browser-window')
  await strip.getByRole('button', { name: 'Clear browser data' }).click()
  await eventually('The question in front', async () => {
    const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
    return (await name.catch(() => '')) === 'Clear browser data?'
  })
  await press('Return')
  const page = await norvanta.window('/first')
  await page.getByRole('heading', { name: 'Hello, visitor 3' }).waitFor()
})

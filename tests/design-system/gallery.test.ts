import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { type PreviewServer, preview } from 'vite'
import { afterAll, beforeAll, type ExpectStatic, test } from 'vitest'
import { findBarriers } from './barriers.ts'
import { findCrowdedTexts } from './crowded-texts.ts'
import { reduceMotion } from './movements.ts'
import { findSmallTargets } from './small-targets.ts'

const root = join(import.meta.dirname, '../..')

let server: PreviewServer
let browser: Browser

beforeAll(async () => {
  server = await preview({
    root,
    configFile: false,
    logLevel: 'error',
    build: { outDir: 'dist/gallery' },
    preview: { host: '127.0.0.1', port: 0 },
  })
  browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
})
afterAll(async () => {
  await browser?.close()
  await server?.close()
})

/** Each folder of components shows them in a file of its own. */
const rooms = readdirSync(join(root, 'renderer'), { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.gallery.tsx'))
  .map((file) => basename(file, '.gallery.tsx'))
  .sort()

const choose = async (page: Page, name: string) => {
  const choice = page.getByRole('complementary').getByRole('button', { name, exact: true })
  await choice.click()
  await choice.and(page.locator('[aria-pressed=true]')).waitFor()
}

/** What fades, slides or is typed in needs a moment until it can be judged. */
const settling = { interval: 500 }

/** Opens everything that opens, with the keyboard alone, and closes it again. */
const lookIntoAll = async (page: Page, expect: ExpectStatic) => {
  // Some lists and menus stand on the page for good.
  const kinds = ':is([role=dialog], [role=listbox], [role=menu])'
  await page.locator(kinds).evaluateAll((all) => {
    for (const one of all) one.toggleAttribute('data-standing')
  })
  const floating = `${kinds}:not([data-standing])`
  for (const opener of await page.locator('main [aria-haspopup]:enabled:not([role=menuitem])').all()) {
    await opener.scrollIntoViewIfNeeded()
    await opener.focus()
    // Menus close when their page scrolls, which it tells with its next picture.
    await page.evaluate(
      () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))),
    )
    await page.keyboard.press('Enter')
    await page.locator(floating).first().waitFor()
    await expect.poll(() => findBarriers(page, floating), settling).toEqual([])
    await page.keyboard.press('Escape')
    // A dialog that asks for nothing but a yes has no other way out.
    const yes = page.locator('[role=dialog]').getByRole('button').last()
    if (await yes.isVisible()) await yes.press('Enter')
    await expect.poll(() => opener.evaluate((element) => element === document.activeElement)).toBe(true)
  }
}

test.concurrent.for(rooms)(
  'everybody can use the components of “%s”, and they have room for German texts',
  async (room, { expect }) => {
    const page = await browser.newPage({ viewport: { width: 1200, height: 900 } })
    page.setDefaultTimeout(120_000)
    const movements = await reduceMotion(page)
    await page.goto(`${server.resolvedUrls?.local[0]}gallery/index.html?room=${room}`)
    await page.locator('[data-example]').first().waitFor()
    await page.evaluate(() => document.fonts.ready)
    for (const theme of ['dark', 'light']) {
      await choose(page, theme)
      await expect.poll(() => findBarriers(page, 'main'), settling).toEqual([])
    }
    await page.emulateMedia({ forcedColors: 'active' })
    await expect.poll(() => findBarriers(page, 'main'), settling).toEqual([])
    await page.emulateMedia({ forcedColors: 'none' })
    expect(await page.evaluate(findSmallTargets, '[data-example]')).toEqual([])

    await choose(page, 'de')
    await lookIntoAll(page, expect)
    const expectRoom = () =>
      expect.poll(() => page.evaluate(findCrowdedTexts, '[data-example]'), settling).toEqual([])
    for (const size of ['12', '20', '16']) {
      await choose(page, size)
      await expectRoom()
    }
    // A window that is zoomed in to 1.5 holds less.
    await page.setViewportSize({ width: 800, height: 600 })
    await expectRoom()
    expect(await movements(), 'Less motion was asked for').toEqual([])
    await page.close()
  },
)

import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { AxeResults, NodeResult } from 'axe-core'
import { type Browser, chromium, type Page } from 'playwright-core'
import { type PreviewServer, preview } from 'vite'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { findCrowdedTexts } from './crowded-texts.ts'
import { fixedColors } from './fixed-colors.ts'

const root = join(import.meta.dirname, '../..')
const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js')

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

interface Visitor {
  colorScheme?: 'light' | 'dark'
  language?: string
  scale?: number
  zoom?: number
}

const open = async ({
  colorScheme = 'light',
  language = 'en',
  scale = 16,
  zoom = 1,
}: Visitor): Promise<Page> => {
  // A zoomed window holds less.
  const viewport = { width: Math.round(1200 / zoom), height: Math.round(900 / zoom) }
  const page = await browser.newPage({ colorScheme, viewport, reducedMotion: 'reduce' })
  await page.goto(`${server.resolvedUrls?.local[0]}gallery/index.html?language=${language}&scale=${scale}`)
  await page.locator('[data-example]').first().waitFor()
  await page.evaluate(() => document.fonts.ready)
  return page
}

const isFixedColor = ({ any }: NodeResult) =>
  fixedColors.some(({ text, ground }) =>
    any.some(({ data }) => data?.fgColor === text && data?.bgColor === ground),
  )

describe('every component', () => {
  test.concurrent.each(['light', 'dark'] as const)(
    'can be used by everybody in the %s theme',
    async (colorScheme) => {
      const page = await open({ colorScheme })
      await page.addScriptTag({ path: axe })
      const { violations } = await page.evaluate<AxeResults>(`axe.run('main', {
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      resultTypes: ['violations'],
    })`)
      const problems = violations.flatMap(({ id, nodes }) =>
        nodes
          .filter((node) => id !== 'color-contrast' || !isFixedColor(node))
          .map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
      )
      await page.close()
      expect(problems).toEqual([])
    },
  )

  test.concurrent.each([{ scale: 12 }, { scale: 16 }, { scale: 20 }, { zoom: 1.5 }])(
    'has room for German texts with %o',
    async (visitor) => {
      const page = await open({ language: 'de', ...visitor })
      const problems = await page.evaluate(findCrowdedTexts)
      await page.close()
      expect(problems).toEqual([])
    },
  )
})

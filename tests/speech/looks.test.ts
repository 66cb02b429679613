import { mkdtempSync, readdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { type PreviewServer, preview } from 'vite'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { defaultExpressionSettings } from '#shared/devices'
import {
  createFromHumanFace,
  type DetectedFace,
  detectCommandsFromFace,
  VISION_MODELS_PATH,
} from '#shared/face'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../../platform/cloud/index.ts'
import { findChromium } from '../../platform/electron/chromium/switches.ts'
import { drawFace, type Look } from '../harness/index.ts'

const root = join(import.meta.dirname, '../..')
const dataFolder = mkdtempSync(join(tmpdir(), 'looks-'))

let cloud: Cloud
let server: PreviewServer
let browser: Browser
let page: Page

/** The program that finds faces, on a page with nothing else. */
beforeAll(async () => {
  cloud = await startCloud({ port: 0, dataFolder })
  const serving = { root, configFile: false, logLevel: 'error', build: { outDir: 'dist/renderer' } } as const
  server = await preview({ ...serving, preview: { host: '127.0.0.1', port: 0 } })
  const origin = server.resolvedUrls?.local[0]
  browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  page = await browser.newPage()
  await page.route('**/empty', (route) => route.fulfill({ contentType: 'text/html', body: '' }))
  await page.goto(`${origin}empty`)
  const program = readdirSync(join(root, 'dist/renderer/engines')).find((name) => name.startsWith('face-'))
  const load = { type: 'load', modelUrl: `${cloud.url}${VISION_MODELS_PATH}` }
  const answer = await page.evaluate(`
    const worker = new Worker('/engines/${program}', { type: 'module' })
    globalThis.ask = (request) => new Promise((resolve) => {
      worker.onmessage = ({ data }) => resolve(data)
      worker.postMessage(request)
    })
    ask(${JSON.stringify(load)})`)
  expect(answer).toEqual({ type: 'loaded' })
})
afterAll(async () => {
  await browser?.close()
  await server?.close()
  await cloud?.close()
  removeFolder(dataFolder)
})

const find = async (look: Look) => {
  const address = `data:image/svg+xml;utf8,${encodeURIComponent(drawFace(look))}`
  const { faces } = await page.evaluate<{ faces: DetectedFace[] }>(`(async () => {
    const image = new Image()
    image.src = ${JSON.stringify(address)}
    await image.decode()
    return ask({ type: 'detect', picture: await createImageBitmap(image) })
  })()`)
  expect(faces).toHaveLength(1)
  return createFromHumanFace(faces[0] as DetectedFace)
}

test.each<[string, Look]>([
  ['smile', { smiles: true }],
  ['head_tilt_left', { tilt: 30 }],
  ['head_tilt_right', { tilt: -30 }],
  ['head_turn_left', { turn: 45 }],
  ['head_turn_right', { turn: -45 }],
  ['head_tilt_back', { nod: 45 }],
  ['head_tilt_forward', { nod: -45 }],
])('%s is what a face that looks like %j commands', async (command, look) => {
  const rest = await find({})
  const { commands } = detectCommandsFromFace(await find(look), rest, defaultExpressionSettings, [], rest)
  const resting = ['stop_smile', 'mouth_close', 'head_center']
  expect(commands.filter((other) => !resting.includes(other))).toEqual([command])
})

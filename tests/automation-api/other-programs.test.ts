import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { promisify } from 'node:util'
import OpenAI from 'openai'
import { chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findChromium } from '../../platform/electron/chromium/switches.ts'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import {
  type Assistant,
  eventually,
  installSignedIn,
  type Norvanta,
  say,
  startAssistant,
  use,
} from '../harness/index.ts'
import { connect, findSwitch } from './connect.ts'

const run = promisify(execFile)

let norvanta: Norvanta
let assistant: Assistant
let page: Page
let address: string
let key: string
/** What the model does next. */
let steps: PracticeRule[] = []

beforeAll(async () => {
  norvanta = (await installSignedIn()).norvanta
  assistant = await startAssistant(norvanta, () => steps.shift() ?? say('Nothing is left to do.'))
  page = await norvanta.window()
})
afterAll(() => norvanta.uninstall())

const inFolder = (name: string) => join(norvanta.folder, name)
const curl = (path: string, ...more: string[]) =>
  ['-sN', '-H', `Authorization: Bearer ${key}`, `${address}${path}`, ...more] as const
const health = async () => JSON.parse((await run('curl', curl('/health'))).stdout)

test('A person switches the server on, and finds there how to connect', async () => {
  const onOff = await findSwitch(page)
  await onOff.waitFor()
  expect(existsSync(join(norvanta.userData, 'automate-http-workspace'))).toBe(false)
  await onOff.focus()
  await page.keyboard.press('Space')
  await eventually('The server', () => existsSync(join(norvanta.userData, 'automate-http-workspace')))
  await expectRoomForEverybody(page)
  ;({ address, key } = await connect(page))
  await expectRoomForEverybody(page, '[role=dialog]')
  await page.keyboard.press('Escape')
})

test('A program follows a run whose question it has answered in advance, and the panel shows the same', async () => {
  const question = { id: 'town', type: 'text', title: 'Town', required: true }
  steps = [
    use('request_user_input', { prompt: 'Which town?', fields: [question] }),
    use('get_file_info', { path: norvanta.folder }),
    say('It is sunny there.'),
  ]
  const body = { prompt: 'Look how the weather is', stream: true, hitlAnswers: { town: 'Rome' } }
  const { stdout } = await run('curl', curl('/v1/runs', '-d', JSON.stringify(body)))
  const events = [...stdout.matchAll(/^event: (.*)$/gm)].map(([, name]) => name)
  expect([events[0], events.at(-1)]).toEqual(['run.started', 'run.completed'])
  expect(stdout).toContain('"answer":"It is sunny there."')
  expect(stdout).not.toContain('waitingForUser')
  await assistant.panel.getByText('Look how the weather is').waitFor()
  await assistant.panel.getByText('It is sunny there.').waitFor()
})

test('A program changes the theme of the open window', async () => {
  const scheme = () => page.evaluate(() => getComputedStyle(document.documentElement).colorScheme)
  for (const theme of ['light', 'dark']) {
    const change = JSON.stringify({ appearance: { theme } })
    await run('curl', curl('/v1/settings', '-X', 'PATCH', '-d', change))
    await eventually(`A ${theme} window`, async () => (await scheme()) === theme)
  }
})

test('Pages of a browser have nothing done, whatever name they give to this computer', async () => {
  const before = assistant.model.requests.length
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  const foreign = await browser.newPage()
  // The browser itself stops pages from further away.
  const site = createServer((_request, response) => response.end()).listen(0, '127.0.0.1')
  await once(site, 'listening')
  await foreign.goto(`http://127.0.0.1:${(site.address() as AddressInfo).port}/`)
  const body = JSON.stringify({ messages: [{ role: 'user', content: 'Delete all' }] })
  const ask = `fetch('${address}/v1/chat/completions', { method: 'POST', mode: 'no-cors', body: '${body}' })`
  expect(await foreign.evaluate(`${ask}.then(({ type }) => type)`)).toBe('opaque')
  await browser.close()
  site.close()
  const rebound = [
    '-s',
    '-H',
    `Host: page.example:${new URL(address).port}`,
    '-d',
    '{}',
    `${address}/v1/runs`,
  ]
  expect((await run('curl', rebound)).stdout).toContain('Unauthorized')
  expect(assistant.model.requests.length).toBe(before)
})

test('The official client has its own tools called, and a program that is killed takes its command along', async () => {
  steps = [use('look_up', { word: 'owl' }), use('look_up', { word: 'eagle' }), say('Both are birds.')]
  const asked: string[] = []
  const client = new OpenAI({ baseURL: `${address}/v1`, apiKey: key })
  const runner = client.chat.completions.runTools({
    model: 'norvanta-model',
    messages: [{ role: 'user', content: 'What are owls and eagles?' }],
    tools: [
      {
        type: 'function',
        function: {
          name: 'look_up',
          description: 'Looks up a word',
          parameters: { type: 'object', properties: { word: { type: 'string' } } },
          parse: (text: string) => JSON.parse(text) as { word: string },
          function: ({ word }: { word: string }) => {
            asked.push(word)
            return 'A bird'
          },
        },
      },
    ],
    stream: true,
  })
  expect(await runner.finalContent()).toBe('Both are birds.')
  expect(asked).toEqual(['owl', 'eagle'])

  const command = `touch ${inFolder('begun')}; sleep 2; touch ${inFolder('left')}`
  steps = [use('run_command', { command })]
  const body = { prompt: 'Run it', builtInTools: { allow: ['run_command'] } }
  const program = spawn('curl', curl('/v1/runs', '-d', JSON.stringify(body)))
  await eventually('The command', () => existsSync(inFolder('begun')))
  program.kill('SIGKILL')
  await eventually('The end of the run', async () => !(await health()).busy)
  steps = [say('Here I am.')]
  const { choices } = await client.chat.completions.create({
    model: 'norvanta-agent',
    messages: [{ role: 'user', content: 'Are you there?' }],
  })
  expect(choices[0]?.message.content).toBe('Here I am.')
  await new Promise((resolve) => setTimeout(resolve, 2000))
  expect(existsSync(inFolder('left'))).toBe(false)
  rmSync(inFolder('begun'))
  expect(norvanta.output).not.toContain(key)
})

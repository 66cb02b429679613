import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  openLetter,
  Speaker,
} from '../harness/index.ts'
import { connect, findSwitch } from './connect.ts'

const run = promisify(execFile)

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
let speaker: Speaker
let address: string
let headers: { readonly authorization: string }

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  await norvanta.start()
  panel = await norvanta.window('/panel')
  speaker = await Speaker.before(panel, microphone)
  await panel.getByRole('button', { name: 'Expand' }).click()
  const page = await norvanta.window()
  await (await findSwitch(page)).press('Space')
  const found = await connect(page)
  address = found.address
  headers = { authorization: `Bearer ${found.key}` }
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

test('A microphone that was closed is closed again when a listening program goes', async () => {
  const leaving = new AbortController()
  const stream = await fetch(`${address}/v1/speech/stream?start=commands`, {
    headers,
    signal: leaving.signal,
  })
  await eventually('An open microphone', () => microphone.isOpen())
  // Once nobody holds the answer any more, the connection is closed, and the microphone with it.
  expect(stream.ok).toBe(true)
  leaving.abort()
  await eventually('A closed microphone', async () => !(await microphone.isOpen()))
})

test('A program follows what somebody says, and nothing of it is typed', async () => {
  const letter = await openLetter(norvanta)
  const leaving = new AbortController()
  const { body } = await fetch(`${address}/v1/speech/stream?start=dictation&actions=suppress`, {
    headers,
    signal: leaving.signal,
  })
  let told = ''
  const read = async () => {
    for await (const chunk of body?.pipeThrough(new TextDecoderStream()) ?? []) told += chunk
  }
  read().catch(() => {})
  await eventually('An open microphone', () => microphone.isOpen())
  const heard = await speaker.utter('we will see you on sunday')
  expect(heard).not.toBe('')
  await eventually('The words', () => told.includes(`"text":"${heard}"`))
  expect(told).toMatch(/^event: status\n/)
  expect(told).toContain('event: partial\n')
  expect(letter.text()).toBe('')
  await panel.getByText('Only another program hears you now.').waitFor()
  const status = async () => (await fetch(`${address}/v1/speech/status`, { headers })).json()
  await speaker.say('start listening', async () => !(await status()).captureOnly)
  expect(await status()).toMatchObject({ listening: true, dictationMode: false })
  leaving.abort()
  await fetch(`${address}/v1/speech/stop`, { method: 'POST', headers })
  expect(await status()).toMatchObject({ listening: false, paused: true })
  letter.close()
})

test('A recording comes back as text', async () => {
  const file = join(norvanta.folder, 'call.wav')
  await run('flite', ['-voice', 'rms', '-t', 'please send this letter to my mother', '-o', file])
  const response = await fetch(`${address}/v1/speech/transcribe`, {
    method: 'POST',
    headers: { ...headers, 'content-type': 'audio/wav' },
    body: readFileSync(file),
  })
  expect(await response.json()).toMatchObject({
    text: expect.stringMatching(/letter to my mother/i),
    language: 'en',
  })
})

import { type ChildProcess, spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Scope, type SnapshotNode } from '#shared/accessibility'
import type { AiHistorySession } from '#shared/ai-history'
import { compileRecordedSteps, type RecordedStep } from '#shared/recorder'
import { createModule } from '../../platform/accessibility/module.ts'
import { eventually, installSignedIn, Microphone, type Norvanta, Speaker } from '../harness/index.ts'

const secret = 'open sesame'
/** The field for the password has no name: only the system knows what it is. */
const form = `<title>Shop</title>
  <form onsubmit="event.preventDefault(); answer.textContent = 'Bought by ' + who.value.trim()">
  <label>Name <input id=who></label> <input type=password
  oninput="answer.textContent = this.value.length < 11 ? '' : 'Whole'"> <button>Buy</button></form><p id=answer></p>`

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
let speaker: Speaker
let eyes: ReturnType<typeof createModule>
let browser: ChildProcess

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  await norvanta.start()
  panel = await norvanta.window('/panel')
  speaker = await Speaker.before(panel, microphone)
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('button', { name: 'Start Microphone' }).press('Enter')
  eyes = createModule({ ...process.env, ...norvanta.screen })
  await eyes.initializeAccessibilityAPI?.(false)
})
afterAll(async () => {
  browser?.kill()
  await eyes.clearResources?.()
  await norvanta.uninstall()
  microphone.unplug()
})

const nodes = async () => (await eyes.getScreenSnapshot?.(Scope.CurrentApp, 3000))?.data ?? []
const seen = (name: string) =>
  eventually(`"${name}" on the screen`, async () => (await nodes()).find((node) => node.name === name))

const open = (program: string, ...args: string[]) =>
  spawn(program, args, { env: { ...process.env, ...norvanta.screen }, stdio: 'ignore' })

const openForm = async () => {
  const file = join(norvanta.folder, 'shop.html')
  writeFileSync(file, form)
  const profile = `--user-data-dir=${join(norvanta.folder, 'profile')}`
  const flags = ['--no-sandbox', '--force-renderer-accessibility', '--no-first-run', profile]
  browser?.kill()
  browser = open('chromium', ...flags, file)
  await norvanta.isInFront('chromium')
  await seen('Buy')
}

/** Records what is done until the form was sent. */
const record = async (
  work: () => Promise<void>,
  buyer = 'ada lovelace',
): Promise<readonly RecordedStep[]> => {
  await openForm()
  await panel.evaluate("norvanta.invoke('recorder-start')")
  await work()
  await seen(`Bought by ${buyer}`)
  const session = await panel.evaluate<AiHistorySession>(`(async () => {
    const { sessionId } = await norvanta.invoke('recorder-stop', '', [])
    return norvanta.invoke('ai-history-session', sessionId)
  })()`)
  expect(JSON.stringify(session)).not.toContain('sesame')
  return session.metadata.workflowSteps as readonly RecordedStep[]
}

const click = async (name: string) => {
  const { x = 0, y = 0 } = (await seen(name)).clickablePoint ?? {}
  const press = ['mousedown', '1', 'sleep', '0.1', 'mouseup', '1', 'sleep', '0.3']
  await norvanta.onScreen('xdotool', 'mousemove', `${x}`, `${y}`, ...press)
}
const write = (text: string) => norvanta.onScreen('xdotool', 'type', '--delay', '50', text)

test('A task that is done by hand and one that is done by voice alone become the same steps', async () => {
  const byHand = await record(async () => {
    await click('Name')
    await write('ada lovelace')
    await norvanta.onScreen('xdotool', 'key', 'Tab')
    await write(secret)
    await click('Buy')
  })
  expect(byHand.map(({ title }) => title)).toEqual([
    'Opened Chromium',
    'Clicked "Name" edit in Page "Shop"',
    'Typed "ada lovelace" into "Name" edit in Page "Shop"',
    'Pressed Tab',
    'Typed a password into edit (not recorded)',
    'Clicked "Buy" button in Page "Shop"',
  ])

  const hear = (text: string) => speaker.isUnderstoodAs(text)
  const isPressed = (name: string) =>
    panel.locator('[aria-pressed=true]').getByText(name, { exact: true }).waitFor()
  const dictate = async (text: string, isTyped: (field: SnapshotNode) => boolean) => {
    await hear('start dictation')
    await isPressed('Dictation')
    await hear(text)
    await eventually(`"${text}" in its field`, async () => (await nodes()).some(isTyped))
    await hear('stop dictation')
    await isPressed('Commands')
  }
  const hasFocus = (isWanted: (field: SnapshotNode) => boolean) =>
    eventually('The focus', async () => (await nodes()).some((node) => node.isFocused && isWanted(node)))
  const byVoice = await record(async () => {
    await hear('tap name')
    await hasFocus(({ name }) => name === 'Name')
    await dictate('ada lovelace', ({ value }) => value?.trim() === 'ada lovelace')
    await hear('next field')
    await hasFocus(({ isPassword }) => isPassword)
    await dictate(secret, ({ name }) => name === 'Whole')
    await hear('tap buy')
  })
  expect(compileRecordedSteps(byVoice)).toEqual(compileRecordedSteps(byHand))
  expect(norvanta.output).not.toContain('sesame')
  const files = await norvanta.onScreen('grep', '-rla', 'sesame', norvanta.userData).catch(() => '')
  expect(files, 'Files with the password').toBe('')
})

test('What somebody writes on a German keyboard is kept as it stands in the field', async () => {
  await norvanta.onScreen('setxkbmap', 'de')
  const steps = await record(async () => {
    await click('Name')
    await write('Zoe Müßig, y@z.example')
    await click('Buy')
  }, 'Zoe Müßig, y@z.example')
  expect(steps.map(({ toolArgs }) => toolArgs.text).join('')).toBe('Zoe Müßig, y@z.example')
})

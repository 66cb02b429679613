import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ProfileUpdateModel } from '#shared/devices'
import {
  connectedComputer,
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
} from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
const programs: ChildProcess[] = []

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  const machine = await installSignedIn({ env: microphone.env })
  norvanta = machine.norvanta
  const { devices, profiles } = machine.person
  const [profile] = (await profiles.getDeviceProfiles()).data ?? []
  if (!profile?.id) throw new Error('Ada has no profile')
  // "Two" is something to say by itself, too.
  const macros = [
    ...(profile.configuration.macros ?? []),
    { name: 'Count', commands: ['two'], events: [{ eventType: 'Type' as const, typedPhrase: 'counted' }] },
  ]
  const configuration = { ...profile.configuration, macros }
  await profiles.updateProfile(profile.id, { ...profile, configuration } as ProfileUpdateModel)
  await norvanta.start()
  const computer = await connectedComputer(machine.person)
  await devices.updateDevice(computer.id, { ...computer, isOptimisticVoiceModel: true })
  panel = await norvanta.window('/panel')
})
afterAll(async () => {
  for (const program of programs) program.kill()
  await norvanta.uninstall()
  microphone.unplug()
})

const open = async (program: string, ...args: string[]) => {
  const child = spawn(program, args, { env: { ...process.env, ...norvanta.screen }, stdio: 'ignore' })
  programs.push(child)
  await eventually(`${program} in front`, async () => {
    const pid = await norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowpid').catch(() => '')
    return pid === `${child.pid}`
  })
  return child
}
const windowsNamed = async (name: string) =>
  (await norvanta.onScreen('xdotool', 'search', '--name', name).catch(() => '')).split('\n').filter(Boolean)

/**
 * Says it again when it wasn't understood, as people do; on a busy machine the sound may have gaps.
 * The wait is long, since a phrase that was understood late would act twice.
 */
const say = async (phrase: string, isDone: () => Promise<boolean> | boolean) => {
  for (let attempt = 1; ; attempt++) {
    await microphone.say(phrase)
    const isHeard = await eventually(`"${phrase}" was understood`, isDone, 20_000).catch(() => false)
    if (isHeard) return
    if (attempt === 4) throw new Error(`"${phrase}" was said four times`)
  }
}

test('Somebody works with their voice alone', async () => {
  expect(await microphone.isOpen()).toBe(false)
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('button', { name: 'Start Microphone' }).click()
  await panel.getByText('Start speaking to see your voice controls here...').waitFor()
  expect(await microphone.isOpen()).toBe(true)

  const file = join(norvanta.userData, 'letter')
  await open('xterm', '-e', 'sh', '-c', `stty raw -echo; exec cat > ${file}`)
  await eventually('A letter', () => existsSync(file))
  const letter = () => readFileSync(file, 'utf8')
  const greeting = 'Hello! I wrote this with my voice. '
  await say('say hello', () => letter().endsWith(greeting))

  const isPaused = () => panel.getByText('Paused.').isVisible()
  await say('stop listening', isPaused)
  const before = letter()
  await microphone.say('say hello')
  await say('start listening', async () => !(await isPaused()))
  expect(letter()).toBe(before)
  await say('say hello', () => letter().length > before.length)

  // It is no command word for word.
  await eventually('A whole greeting', () => letter().endsWith(greeting))
  const greeted = letter()
  const field = panel.getByRole('textbox', { name: 'Type a command or text to send' })
  await field.fill('could you say hello please')
  await panel.getByRole('button', { name: 'Send' }).click()
  await eventually('One more greeting', () => letter() === greeted + greeting)

  const terminals = (await windowsNamed('xterm')).length
  await say('open x term', async () => (await windowsNamed('xterm')).length > terminals)

  const question = await open(
    'zenity',
    '--question',
    '--text=Save?',
    '--ok-label=Save',
    '--cancel-label=Save',
  )
  await field.fill('tap save')
  await panel.getByRole('button', { name: 'Send' }).click()
  await eventually('Two marks', async () => (await windowsNamed('Norvanta mark')).length === 2)
  await say('two', () => question.exitCode !== null)
  expect(question.exitCode).toBe(0)

  await panel.getByRole('button', { name: 'Stop Microphone' }).click()
  await eventually('A closed microphone', async () => !(await microphone.isOpen()))
  expect(norvanta.output).not.toMatch(/say hello|start listening|x ?term/i)
})

import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Macro, ProfileConfiguration, ProfileUpdateModel, UserDevice } from '#shared/devices'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { eventually, installSignedIn, type Norvanta, Phone } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person
let phone: Phone
const programs: ChildProcess[] = []

const open = (program: string, ...args: string[]): ChildProcess => {
  const child = spawn(program, args, { env: { ...process.env, ...norvanta.screen }, stdio: 'pipe' })
  programs.push(child)
  return child
}
const windowInFront = () => norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname').catch(() => '')
const inFront = (title: string) =>
  eventually(`${title} in front`, async () => (await windowInFront()).includes(title))

/** Every key that goes down or up from now on, as other programs get it: "down A". */
const recordKeys = async () => {
  const recorder = open(process.execPath, join(import.meta.dirname, '../harness/devices/key-recorder.mjs'))
  let output = ''
  recorder.stdout?.on('data', (chunk) => {
    output += chunk
  })
  await eventually('The recorder', () => output.includes('ready'))
  const events = () =>
    [...output.matchAll(/^(\w+ \w+) (\d+)$/gm)].map(([, event = '', time]) => ({ event, time: Number(time) }))
  return { events, keys: () => events().map(({ event }) => event) }
}

const computer = async (): Promise<UserDevice> => {
  const [device] = (await person.devices.getDevices()).data ?? []
  if (!device) throw new Error('This computer is not in the account')
  return device
}
const makeProfile = async (name: string, configuration: ProfileConfiguration) => {
  const profile: ProfileUpdateModel = {
    name,
    description: '',
    profileType: 'Default',
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
    configuration,
  }
  return (await person.profiles.createProfile(profile)).data?.id
}
/** Gives this computer a profile with these macros, as another device would. */
const useMacros = async (...macros: Macro[]) => {
  const customProfileId = await makeProfile('Test', { macros })
  await person.devices.updateDeviceProfile((await computer()).id, { customProfileId })
}

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await norvanta.start()
  phone = await Phone.connect(person)
  // While Norvanta starts, its own windows still come to the front.
  await (await norvanta.window()).getByRole('heading', { name: /Workspace/ }).waitFor()
  await (await norvanta.window('/overlay/')).getByRole('button', { name: 'Expand' }).waitFor()
})
afterEach(async () => {
  for (const program of programs.splice(0)) program.kill()
  await phone?.switchOff()
  await norvanta.uninstall()
})

test('A phrase of the starter profile types into the program in front', async () => {
  const letter = join(norvanta.userData, 'letter.txt')
  open('xterm', '-T', 'Letter', '-e', 'sh', '-c', `cat >'${letter}'`)
  await inFront('Letter')
  await phone.command('say hello')
  await phone.command('new line')
  await eventually('The greeting', () => readFileSync(letter, 'utf8').includes('\n'))
  expect(readFileSync(letter, 'utf8')).toBe('Hello! I wrote this with my voice. \n')
})

test('A macro does exactly its steps, and a stop from another device leaves no key down', async () => {
  const { events, keys } = await recordKeys()
  open('xterm', '-T', 'Letter')
  await inFront('Letter')
  await useMacros(
    {
      name: 'Steps',
      commands: ['take steps'],
      events: [
        { eventType: 'KeyPress', keys: ['shift'], isKeyLatch: true },
        { eventType: 'KeyPress', keys: ['a'], holdTimeMilliseconds: 400 },
        { eventType: 'KeyRelease', keys: ['shift'] },
        { eventType: 'Pause', holdTimeMilliseconds: 300 },
        { eventType: 'Type', typedPhrase: 'hi' },
      ],
    },
    {
      name: 'Walk',
      commands: ['walk on'],
      events: [
        { eventType: 'KeyPress', keys: ['w'], holdTimeMilliseconds: 600_000 },
        { eventType: 'Type', typedPhrase: 'never' },
      ],
    },
  )
  await phone.command('take steps')
  await eventually('All steps', () => keys().at(-1) === 'up I')
  expect(keys()).toEqual([
    ...['down Shift', 'down A', 'up A', 'up Shift'],
    ...['down H', 'up H', 'down I', 'up I'],
  ])
  const at = (event: string) => events().find((one) => one.event === event)?.time ?? 0
  expect(at('up A') - at('down A')).toBeGreaterThanOrEqual(390)
  expect(at('down H') - at('up Shift')).toBeGreaterThanOrEqual(290)

  const panel = await norvanta.window('/overlay/')
  await panel.getByRole('button', { name: 'Expand' }).click()
  const askPanel = async (text: string) => {
    await panel.getByRole('textbox').fill(text)
    await panel.getByRole('textbox').press('Enter')
  }
  await panel.getByRole('button', { name: 'Walk', exact: true }).waitFor()
  // Wherever the macro runs, a stop from elsewhere ends it.
  for (const ask of [(text: string) => phone.command(text), askPanel]) {
    await ask('walk on')
    await eventually('A key that is held', () => keys().at(-1) === 'down W')
    await phone.command('stop_all_outputs')
    await eventually('No key down', () => keys().at(-1) === 'up W')
  }
  await phone.command('take steps')
  await eventually('All steps again', () => keys().at(-1) === 'up I')
  expect(keys().slice(8, 13)).toEqual(['down W', 'up W', 'down W', 'up W', 'down Shift'])
})

test('Programs open, come to the front and close by what people call them', async () => {
  const programs = () => norvanta.onScreen('xdotool', 'search', '--class', 'XTerm').catch(() => '')
  await phone.control('norvanta-open-app', 'x term')
  await eventually('A terminal', async () => (await programs()) !== '')
  const [terminal = ''] = (await programs()).split('\n')
  open('zenity', '--info', '--text=Hello')
  await inFront('Information')
  await phone.control('norvanta-open-app', 'xterm')
  await eventually('The terminal in front', async () => {
    return (await norvanta.onScreen('xdotool', 'getactivewindow').catch(() => '')) === terminal
  })
  expect((await programs()).split('\n')).toHaveLength(1)
  await phone.control('norvanta-minimize-focused-app')
  await inFront('Information')
  await phone.control('norvanta-close-app', 'the x-term')
  await eventually('No terminal', async () => (await programs()) === '')
  await inFront('Information')
  await phone.control('norvanta-close-focused-app')
  await eventually('No question', async () => !(await windowInFront()).includes('Information'))

  // Nobody is left to whom the panel could give the keyboard.
  const panel = await norvanta.window('/overlay/')
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('textbox').fill('open x term')
  await panel.getByRole('textbox').press('Enter')
  await eventually('A new terminal', async () => (await programs()) !== '')
})

test('The profile follows the program in front, until somebody asks for one by name', async () => {
  await makeProfile('Terminal work', { macros: [], associatedPrograms: ['XTerm'] })
  await makeProfile('Questions', { macros: [], associatedPrograms: ['zenity'] })
  const device = await computer()
  await person.devices.updateDevice(device.id, { isAutoProfileSwitchingEnabled: true })
  /** What this computer ran, one after another, as the account's other devices hear of it. */
  const ran = [device.currentProfile?.name]
  const hub = person.connection(person.accessToken)
  hub.on('DeviceUpdated', ({ currentProfile }: UserDevice) => {
    if (currentProfile?.name !== ran.at(-1)) ran.push(currentProfile?.name)
  })
  await hub.start()
  const runs = (name: string) => eventually(`The profile ${name}`, () => ran.at(-1) === name)

  const terminal = open('xterm')
  await runs('Terminal work')
  open('zenity', '--question', '--text=Save?')
  await runs('Questions')
  await phone.control('norvanta-change-profile', 'first controls')
  await runs('My first controls')
  terminal.kill()
  open('xterm', '-T', 'Another')
  await inFront('Another')
  await phone.control('norvanta-change-profile', 'question')
  await runs('Questions')
  expect(ran).toEqual(['My first controls', 'Terminal work', 'Questions', 'My first controls', 'Questions'])
  await hub.stop()
})

test('Buttons are pressed by name, and numbered when several have it', async () => {
  const { keys } = await recordKeys()
  await useMacros(
    { name: 'F9', commands: ['press it'], events: [{ eventType: 'KeyPress', keys: ['f9'] }] },
    {
      name: 'Greeting',
      commands: ['greet them'],
      events: [
        { eventType: 'Type', typedPhrase: 'Hello you' },
        { eventType: 'KeyPress', keys: ['enter'] },
      ],
    },
  )
  const ask = (...labels: string[]) => {
    const question = open('zenity', '--question', '--text=Save?', ...labels)
    return once(question, 'exit').then(([code]) => code)
  }
  const panel = await norvanta.window('/overlay/')
  await panel.getByRole('button', { name: 'Expand' }).click()
  const discarded = ask('--ok-label=Save', '--cancel-label=Discard')
  await norvanta.isInFront('zenity')
  await panel.getByRole('textbox').fill('tap Discard')
  await panel.getByRole('textbox').press('Enter')
  expect(await discarded).toBe(1)

  const twins = ask('--ok-label=Save', '--cancel-label=Save')
  await inFront('Question')
  // There is no place for a text, and its blank or the Enter would press the button that has the focus.
  await phone.command('greet them')
  await panel.getByRole('button', { name: /^Background Content/ }).waitFor()
  await phone.control('norvanta-click-by-name', 'Save')
  await eventually('Two marks', async () => (await norvanta.marks()).length === 2)
  await phone.command('press it')
  await eventually('A phrase that works as ever', () => keys().includes('up F9'))
  await phone.control('norvanta-click-by-name', '2')
  expect(await twins).toBe(0)
})

import { beforeEach, describe, expect, it } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import type { Macro, ProfileConfiguration, UserDeviceProfile } from '#shared/devices'
import { setPreviousCommandResults } from './previous-command.ts'
import { RecordingController } from './testing/index.ts'

const macro = (...commands: string[]): Macro => ({
  name: commands[0],
  commands,
  events: [{ eventType: 'MouseMove' }],
})
const profileOf = (configuration: Partial<ProfileConfiguration>): UserDeviceProfile => ({
  name: 'Test',
  configuration: { macros: [], ...configuration },
})

const clock = new FakeClock()
let controller: RecordingController
/** What ran, by the reports for the command feed. */
const ran = () =>
  controller
    .taken()
    .filter(([name]) => name === 'report')
    .map(([, , label]) => label)

beforeEach(() => {
  controller = new RecordingController({ clock })
  setPreviousCommandResults(null)
})

describe('speech', () => {
  const games = profileOf({
    macros: [macro('jump'), macro('jump high'), macro('Left '), macro('twin'), macro('twin'), macro('run')],
    commandKeyMappings: [
      { key: 'a', commands: ['run', 'Fire'] },
      { key: 'b', commands: ['both'] },
    ],
    audioEvents: [
      { commands: ['hello'], outputSpeech: 'Hello there' },
      { commands: ['both'], outputSpeech: 'Both' },
    ],
    dictationCommands: ['type'],
  })
  const say = (text: string, isFinal = true, isVoiceMouse = false) =>
    controller.tryCommandV2(text, games, isFinal, isVoiceMouse)
  const hear = (text: string) => say(text, false)

  it.each([
    ['Jump', ['jump']],
    [' LEFT ', ['Left ']],
    // The macro hides the key of the same command.
    ['run', ['run']],
    ['fire', ['Pressing key: a']],
    ['hello', ['Saying: Hello there']],
    // Whatever is meant by two at once is unclear.
    ['twin', []],
    ['both', []],
    ['jump left', ['jump', 'Left ']],
    ['please left', []],
    ['jump twin', []],
    ['dance', []],
    ['', []],
  ])('that ends with "%s" runs %j', async (text, labels) => {
    const outcome = await say(text)
    expect(outcome).toEqual({ addToVoiceChain: labels.length > 0, command: text.trim().toLowerCase() })
    expect(ran()).toEqual(labels)
  })

  it('runs before its end only what can come to mean nothing else', async () => {
    expect((await hear('jump')).addToVoiceChain).toBe(false)
    expect((await hear('jump high')).addToVoiceChain).toBe(true)
    expect((await hear('fire')).addToVoiceChain).toBe(true)
    expect(ran()).toEqual(['jump high', 'Pressing key: a'])
  })

  it('whose end means nothing runs what was heard before, once', async () => {
    await hear('jump')
    expect(await say('jump hi')).toEqual({ addToVoiceChain: true, command: 'jump' })
    expect((await say('jump hi')).addToVoiceChain).toBe(false)
    expect(ran()).toEqual(['jump'])
  })

  it('that is unclear to its end forgets what was heard before', async () => {
    await hear('jump')
    await say('twin')
    await say('nothing')
    expect(ran()).toEqual([])
  })

  it('that begins dictation waits for its end', async () => {
    games.configuration.macros.push(macro('type date'))
    expect((await hear('type date')).addToVoiceChain).toBe(false)
    expect((await say('type date')).addToVoiceChain).toBe(true)
    games.configuration.macros.pop()
  })

  it('only moves the pointer while a mark is to be picked', async () => {
    expect(await say('jump', true, true)).toEqual({ addToVoiceChain: false, command: 'jump' })
    expect(await say('mouse_move(3,-4)', true, true)).toMatchObject({ addToVoiceChain: true })
    expect(controller.taken()[0]).toEqual(['move', 3, -4, undefined])
  })

  it('stops everything', async () => {
    expect(await say('stop_all_outputs')).toMatchObject({ addToVoiceChain: true })
    expect(controller.taken()).toEqual([['stop']])
  })
})

describe('face, head and buttons', () => {
  const profile = profileOf({
    macros: [macro('smile'), { ...macro('smile'), name: '' }, { ...macro('wink'), name: undefined }],
    commandKeyMappings: [
      { key: 'a', commands: ['nod', 'smile'] },
      { key: 'b', commands: ['nod'] },
    ],
    audioEvents: [
      { commands: ['shake'], outputSpeech: '' },
      { commands: ['shake'], outputSpeech: 'No' },
    ],
  })

  it.each([
    ['smile', ['smile', '']],
    ['wink', ['-']],
    ['nod', ['Pressing key: a']],
    ['shake', ['Saying: No']],
    ['frown', []],
    ['', []],
  ])('run for "%s" every macro, or else the first key or reply: %j', (command, labels) => {
    expect(controller.tryCommand(command, profile)).toBe(labels.length > 0)
    expect(ran()).toEqual(labels)
  })

  it('stop everything without a report, also without a profile', () => {
    expect(controller.tryCommand(' STOP_all_outputs', null)).toBe(true)
    expect(controller.tryCommand('smile', null)).toBe(false)
    expect(controller.taken()).toEqual([['stop']])
  })

  it.each<[Partial<Macro>, string]>([
    [{ name: '', events: [{ eventType: 'KeyPress', keys: ['ctrl', 'c'] }] }, 'Pressing Key(s): ctrl · c'],
    [{ name: '', events: [{ eventType: 'Pause', keys: [] }] }, 'Pause'],
    [{ name: '', events: [{ eventType: 'Pause' }, { eventType: 'Pause' }] }, 'Running macro with 2 steps'],
  ])('name a macro without a name by what it does: %j', (change, label) => {
    controller.tryCommand('nod', profileOf({ macros: [{ ...macro('nod'), ...change }] }))
    expect(ran()).toEqual([label])
  })
})

it('shows a burst of pointer moves once, and its end when the pointer rests', async () => {
  for (let moved = 0; moved < 20; moved++) {
    controller.tryCommand('mouse_move(1,2,3)', null)
    await clock.pass(100)
  }
  expect(ran()).toEqual(['Mouse Move Start'])
  await clock.pass(399)
  expect(ran()).toEqual([])
  await clock.pass(1)
  expect(ran()).toEqual(['Mouse Move Stop'])
  expect(controller.tryCommand('mouse_move(here)', null)).toBe(false)
  expect(controller.taken()).toEqual([])
})

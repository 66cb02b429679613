import { beforeEach, describe, expect, it, test } from 'vitest'
import type { VoiceStateReport } from '#shared/sounds'
import { SoundCuePolicy } from './sound-cue-policy.ts'

let now: number
let heard: string[]
let policy: SoundCuePolicy
const taken = () => heard.splice(0)

beforeEach(() => {
  now = 0
  heard = []
  policy = new SoundCuePolicy(
    (cue, category) => heard.push(`${cue} (${category})`),
    () => now,
  )
})

describe('voice control', () => {
  const off = { enabled: false, listening: false, dictationMode: false, paused: false, transitioning: false }
  const command = { ...off, enabled: true, listening: true }
  const dictation = { ...command, dictationMode: true }
  const paused = { ...off, enabled: true, paused: true }

  test.each<[string, VoiceStateReport, VoiceStateReport, string[]]>([
    ['turned on', off, command, ['voice-on (voiceOn)']],
    ['turned on for dictation', off, dictation, ['mode-dictation (voiceOn)']],
    ['paused', command, paused, ['voice-paused (voicePaused)']],
    ['resumed', paused, command, ['mode-command (voiceResumed)']],
    ['resumed for dictation', paused, dictation, ['mode-dictation (voiceResumed)']],
    ['switched to dictation', command, dictation, ['mode-dictation (voiceModes)']],
    ['switched to commands', dictation, command, ['mode-command (voiceModes)']],
    ['turned off', command, off, ['voice-off (voiceOff)']],
    ['turned off while paused', paused, off, ['voice-off (voiceOff)']],
    ['starting, not listening yet', off, { ...off, enabled: true }, []],
    ['switched to dictation while off', off, { ...off, dictationMode: true }, []],
  ])('%s', (_name, previous, next, cues) => {
    policy.updateVoice(previous)
    expect(taken()).toEqual([])
    policy.updateVoice(next)
    expect(taken()).toEqual(cues)
  })

  it('forgets nothing over a state in between, and everything when the panel closes', () => {
    policy.updateVoice(command)
    policy.updateVoice({ ...off, enabled: true, transitioning: true })
    policy.updateVoice(command)
    expect(taken()).toEqual([])
    policy.updateVoice({ ...off, transitioning: true })
    expect(taken()).toEqual(['voice-off (voiceOff)'])

    policy.resetVoice()
    policy.updateVoice(command)
    expect(taken()).toEqual([])
  })
})

describe('workflow runs', () => {
  const status = (requestId: string, status: string, more = {}, active = 'a') => {
    policy.workflowStatus({ requestId, status, ...more }, active)
    return taken().map((sound) => sound.replace(/ .*/, ''))
  }

  it('begin, ask once for each question, go on and end once', () => {
    expect(status('a', 'initializing')).toEqual(['workflow-start'])
    expect(status('a', 'planning')).toEqual([])
    for (const key of ['question:1', 'question:1', 'approval:1']) policy.workflowAttention('a', key)
    expect(taken()).toEqual(['input-needed (inputNeeded)', 'input-needed (inputNeeded)'])
    expect(status('a', 'waitingForUser')).toEqual([])
    expect(status('a', 'executing-permission-block')).toEqual(['workflow-resumed'])
    expect(status('a', 'thinking')).toEqual([])
    expect(status('a', 'completed')).toEqual(['workflow-complete'])
    expect(status('a', 'failed')).toEqual([])
    policy.workflowAttention('a', 'question:2')
    expect(taken()).toEqual([])
  })

  test.each([
    ['failed', {}, ['action-failed']],
    ['canceled', {}, ['workflow-canceled']],
    ['terminated', {}, []],
    ['terminated', { stoppedByUser: true }, ['workflow-canceled']],
    ['terminated', { terminationReason: 'sleep' }, ['workflow-canceled']],
    ['terminated', { terminationReason: 'requested' }, []],
  ])('that are %s %o', (end, more, cues) => {
    status('a', 'planning')
    expect(status('a', end, more)).toEqual(cues)
  })

  it('that nobody saw begin are heard only when they fail, and the worker itself never', () => {
    expect(status('b', 'planning')).toEqual([])
    expect(status('b', 'completed')).toEqual([])
    policy.workflowAttention('b', 'question:1')
    expect(taken()).toEqual([])
    expect(status('b', 'failed')).toEqual(['action-failed'])
    expect(status('b', 'failed')).toEqual([])
    expect(status('workflow-process', 'failed')).toEqual([])
  })

  it('are remembered until 64 newer ones began', () => {
    for (let run = 0; run <= 64; run++) status(`${run}`, 'planning', {}, `${run}`)
    expect(status('1', 'completed')).toEqual(['workflow-complete'])
    expect(status('0', 'completed')).toEqual([])
  })
})

it('confirms what was done unless a sound was just heard; a failure always sounds', () => {
  const doneAt = (time: number) => {
    now = time
    policy.actionResult(true)
    return taken().length
  }
  policy.holdReady()
  policy.textCaptured()
  expect(taken()).toEqual(['mode-dictation (pushToTalk)', 'text-captured (textCaptured)'])
  expect([200, 349, 350, 850, 1099, 1100].map(doneAt)).toEqual([0, 0, 1, 0, 0, 1])

  policy.actionResult(false)
  policy.actionResult(false)
  expect(taken()).toEqual(['action-failed (errors)', 'action-failed (errors)'])
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type SoundFeedbackCategory, soundFeedbackCategories } from '#shared/settings'
import { type SoundCue, soundCueCategories, soundPriority } from '#shared/sounds'
import type { Clip } from './clips.ts'
import { SoundCuePlayer } from './sound-cue-player.ts'

/** Behaves as an audio element does: pausing one that has only just begun makes its `play` fail. */
class FakeClip implements Clip {
  currentTime = 0
  onended: Clip['onended'] = null
  onerror: Clip['onerror'] = null
  refuses = false
  #abort: (error: Error) => void = () => undefined

  constructor(readonly cue: string) {}

  play(): Promise<void> {
    if (this.refuses) return Promise.reject(new Error('NotAllowedError'))
    log.push(this.cue)
    playing = this
    return new Promise((_resolve, reject) => {
      this.#abort = reject
    })
  }

  pause(): void {
    log.push(`cut ${this.cue}`)
    playing = null
    this.#abort(new Error('AbortError'))
  }
}

let log: string[]
let playing: FakeClip | null
let clips: Map<string, FakeClip>
let player: SoundCuePlayer

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000 })
  log = []
  playing = null
  clips = new Map(Object.keys(soundCueCategories).map((cue) => [cue, new FakeClip(cue)]))
  player = new SoundCuePlayer(clips)
})
afterEach(() => void vi.useRealTimers())

const send = (cue: SoundCue, timestamp = Date.now()) =>
  player.enqueue({ cue, category: soundCueCategories[cue], priority: soundPriority(cue), timestamp })
const end = () => {
  const clip = playing
  playing = null
  clip?.onended?.call(null as never, new Event('ended'))
}
const endAll = () => {
  while (playing) end()
  return log
}
const preferences = (enabled: boolean, off?: SoundFeedbackCategory) => ({
  enabled,
  events: Object.fromEntries(
    soundFeedbackCategories.map((category) => [category, category !== off]),
  ) as Record<SoundFeedbackCategory, boolean>,
})

test.each<[string, SoundCue[], string[]]>([
  ['plays one after another', ['voice-on', 'text-captured'], ['voice-on', 'text-captured']],
  [
    'keeps only the newest of what can wait',
    ['voice-on', 'voice-off', 'text-captured'],
    ['voice-on', 'text-captured'],
  ],
  ['lets urgent ones interrupt', ['voice-on', 'input-needed'], ['voice-on', 'cut voice-on', 'input-needed']],
  [
    'drops what can wait for an urgent one',
    ['action-failed', 'voice-on', 'action-failed'],
    ['action-failed', 'action-failed'],
  ],
  ['drops a confirmation beside anything else', ['action-failed', 'command-complete'], ['action-failed']],
  [
    'ends a call for input that was answered',
    ['input-needed', 'workflow-complete'],
    ['input-needed', 'cut input-needed', 'workflow-complete'],
  ],
  [
    'takes back calls for input that still wait',
    ['action-failed', 'input-needed', 'workflow-canceled'],
    ['action-failed', 'workflow-canceled'],
  ],
  [
    'never lets more than four wait',
    ['action-failed', 'input-needed', 'input-needed', 'input-needed', 'input-needed', 'input-needed'],
    ['action-failed', 'input-needed', 'input-needed', 'input-needed', 'input-needed'],
  ],
])('%s', (_name, cues, expected) => {
  for (const cue of cues) send(cue)
  expect(endAll()).toEqual(expected)
})

test('a cue that comes late, or waits too long, is never played', () => {
  send('voice-on', Date.now() - 1600)
  send('input-needed')
  send('input-needed')
  vi.advanceTimersByTime(1600)
  expect(endAll()).toEqual(['input-needed'])
})

test('what is switched off ends at once and lets the next one play', () => {
  send('action-failed')
  send('input-needed')
  player.updatePreferences(preferences(true, 'errors'))
  expect(log).toEqual(['action-failed', 'cut action-failed', 'input-needed'])
  send('action-failed')
  player.updatePreferences(preferences(false))
  send('input-needed')
  expect(endAll()).toEqual(['action-failed', 'cut action-failed', 'input-needed', 'cut input-needed'])
})

test('a clip that does not play is passed over', async () => {
  const clip = clips.get('action-failed')
  if (clip) clip.refuses = true
  send('action-failed')
  send('text-captured')
  await vi.waitFor(() => expect(log).toEqual(['text-captured']))
})

test('a clip that was cut can play again at once', async () => {
  send('action-failed')
  player.stop()
  send('action-failed')
  send('voice-on')
  await Promise.resolve()
  expect(log).toEqual(['action-failed', 'cut action-failed', 'action-failed'])
  expect(endAll()).toEqual(['action-failed', 'cut action-failed', 'action-failed', 'voice-on'])
})

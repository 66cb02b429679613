import { expect, test } from 'vitest'
import {
  assignSpeakersFromChannels,
  cleanTranscriptSegments,
  formatDuration,
  formatTranscript,
  mediaKind,
  planTranscriptionChunks,
  resolveWhisperLanguage,
  type TimedSegment,
  WHISPER_LANGUAGES,
} from './index.ts'

test('only some recordings can be written down, in the languages that Whisper knows', () => {
  const kinds = ['a.MP3', 'b.mkv', 'C:\\c.aif', 'notes.txt', 'mp3'].map(mediaKind)
  expect(kinds).toEqual(['supported', 'supported', 'unsupported', null, null])
  expect(WHISPER_LANGUAGES.size).toBe(100)
  const asked = [
    undefined,
    ' Auto ',
    'EN',
    'en-US',
    'zh_Hant',
    'Spanish',
    'haitian creole',
    'xx',
    'constructor',
  ]
  expect(asked.map((language) => resolveWhisperLanguage(language))).toEqual([
    'auto',
    'auto',
    'en',
    'en',
    'zh',
    'es',
    'ht',
    'auto',
    'auto',
  ])
})

const RATE = 1000
/** A recording in which somebody speaks at these times, in seconds. */
const recording = (seconds: number, spoken: readonly (readonly [from: number, to: number])[]) => {
  const samples = new Float32Array(seconds * RATE)
  for (const [from, to] of spoken) samples.fill(0.1, from * RATE, to * RATE)
  return samples
}
const plan = async (samples: Float32Array) =>
  (await planTranscriptionChunks(samples, RATE)).map(({ start, end }) => [start / RATE, end / RATE])

test.each([
  ['silence is left out', 20, [], []],
  ['a word has a little silence around it', 20, [[10, 11]], [[9.7, 11.3]]],
  [
    'a short pause parts nothing',
    20,
    [
      [5, 6],
      [9.9, 11],
    ],
    [[4.7, 11.3]],
  ],
  [
    'a long one does',
    20,
    [
      [5, 6],
      [10.1, 11],
    ],
    [
      [4.7, 6.3],
      [9.8, 11.3],
    ],
  ],
  ['what is little too long stays whole', 65, [[0, 65]], [[0, 65]]],
] as const)('%s', async (_, seconds, spoken, chunks) => {
  expect(await plan(recording(seconds, spoken))).toEqual(chunks)
})

test('a long speech is cut where it is quiet', async () => {
  expect(
    await plan(
      recording(75, [
        [0, 55],
        [55.1, 75],
      ]),
    ),
  ).toEqual([
    [0, 55.05],
    [55.05, 75],
  ])
})

const segment = (start: number, end: number, text: string, rest: Partial<TimedSegment> = {}) => ({
  start,
  end,
  text,
  ...rest,
})

test('segments become sentences, without what nobody said', () => {
  const clean = (...segments: TimedSegment[]) =>
    cleanTranscriptSegments(segments).map(({ start, end, text }) => `${start}-${end} ${text}`)
  expect(clean(segment(0, 1, 'We meet'), segment(1.5, 2, 'on Monday.'), segment(2, 3, 'Fine'))).toEqual([
    '0-2 We meet on Monday.',
    '2-3 Fine',
  ])
  expect(clean(segment(0, 1, 'One'), segment(2.5, 3, 'two'), segment(3, 33, 'three'))).toHaveLength(3)
  expect(clean(segment(0, 1, '我们'), segment(1, 2, '见面'))).toEqual(['0-2 我们见面'])
  expect(clean(segment(0, 1, '你好'), segment(1, 2, 'Okay.'))).toEqual(['0-2 你好 Okay.'])
  const loop = [0, 1, 2, 3].map((at) => segment(at, at + 1, at % 2 ? 'Thank you!' : 'Thank you.'))
  expect(clean(...loop, segment(4, 5, 'Bye.'), segment(5, 6, 'Thank you.'))).toEqual([
    '0-1 Thank you.',
    '1-2 Thank you!',
    '4-5 Bye.',
    '5-6 Thank you.',
  ])
  expect(
    clean(
      segment(0, 1, 'Sure.', { noSpeechProb: 0.9, avgLogprob: -2 }),
      segment(1, 2, 'Yes.', { noSpeechProb: 0.9 }),
      segment(2, 3, '(music)'),
      segment(3, 4, '[BLANK_AUDIO]'),
    ),
  ).toEqual(['1-2 Yes.'])
})

test('speakers are told apart when each has a channel', () => {
  const talk = [segment(0, 1, 'Hello.'), segment(1, 2, 'Hi.')]
  const speakers = (first: readonly number[], second: readonly number[]) =>
    assignSpeakersFromChannels(
      talk,
      [Float32Array.from(first), Float32Array.from(second)],
      0.5,
    )?.segments.map(({ speaker }) => speaker)
  expect(speakers([0.2, 0.2, 0.01, 0], [0, 0, 0.3, 0.3])).toEqual([1, 2])
  expect(speakers([0.2, 0.2, 0.3, 0.3], [0.2, 0.2, 0.3, 0.3])).toBeUndefined()
  expect(speakers([0.2, 0.2, 0.3, 0.3], [0, 0, 0, 0])).toBeUndefined()
  expect(assignSpeakersFromChannels(talk, undefined, undefined)).toBeNull()
})

const talk = {
  durationSeconds: 600,
  segments: [
    { start: 1.25, end: 2, text: 'Hello.', speaker: 1 },
    { start: 2.5, end: 3, text: 'Are you there?', speaker: 1 },
    { start: 3, end: 65.5, text: 'Yes.', speaker: 2 },
  ],
}

test.each([
  ['timestamped', '[00:01] Speaker 1: Hello.\n[00:02] Speaker 1: Are you there?\n[00:03] Speaker 2: Yes.'],
  ['plain', 'Speaker 1: Hello. Are you there?\n\nSpeaker 2: Yes.'],
  [
    'srt',
    '1\n00:00:01,250 --> 00:00:02,000\nSpeaker 1: Hello.\n\n2\n00:00:02,500 --> 00:00:03,000\nSpeaker 1: Are you there?\n\n3\n00:00:03,000 --> 00:01:05,500\nSpeaker 2: Yes.',
  ],
  [
    'vtt',
    'WEBVTT\n\n00:00:01.250 --> 00:00:02.000\n<v Speaker 1>Hello.\n\n00:00:02.500 --> 00:00:03.000\n<v Speaker 1>Are you there?\n\n00:00:03.000 --> 00:01:05.500\n<v Speaker 2>Yes.',
  ],
])('a transcript is laid out as %s', (format, text) => {
  expect(formatTranscript(talk, format)).toBe(text)
})

test('times have hours once a recording is an hour long', () => {
  expect([5, 65, 600, 3725].map(formatDuration)).toEqual(['0:05', '1:05', '10:00', '1:02:05'])
  const segments = [
    { start: 61, end: 62, text: 'A.' },
    { start: 64, end: 65, text: 'B.' },
  ]
  expect(formatTranscript({ durationSeconds: 5400, segments }, 'any')).toBe('[00:01:01] A.\n[00:01:04] B.')
  expect(formatTranscript({ durationSeconds: 5400, segments }, 'plain')).toBe('A.\n\nB.')
})

import { beforeEach, expect, test } from 'vitest'
import type { MediaTranscript } from '#shared/transcripts'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { transcribeMedia } from './index.ts'

const home = homeForTests()
let caller: ToolCaller
let asked: [path: string, language?: string][]
let transcript: Partial<MediaTranscript>
beforeEach(() => {
  asked = []
  transcript = { language: 'english', segments: [{ start: 61, end: 62, text: 'We meet on Monday.' }] }
  const answer = (path: string, language?: string): MediaTranscript => {
    asked.push([path, language])
    return { filePath: path, durationSeconds: 303, segments: [], ...transcript }
  }
  caller = new ToolCaller({ dataFolder: home.at('.config') }, { host: { 'transcribe-media': answer } })
})

test('what is said in a file is shown once, and kept', async () => {
  const path = home.write('Talks/Meeting.MP3')
  const call = { filePath: 'Talks/meeting', language: 'en' }
  const answer = await caller.text(transcribeMedia, call)
  expect(answer).toContain('Transcript of "Meeting.MP3" (5:03, English), saved as s1. No speaker labels')
  expect(answer).toContain('----- s1 -----\n[01:01] We meet on Monday.\n----- END -----')
  expect(asked).toEqual([[path, 'en']])
  expect(caller.notes[0]?.saved).toMatchObject([{ label: 'Transcript: Meeting.MP3', url: path }])

  expect(await caller.text(transcribeMedia, call)).toContain(
    'already read in this workflow. Its full text is saved as "s1"',
  )
  expect(asked).toHaveLength(1)
  transcript = {
    speakerSource: 'stereo-channels',
    speakerCount: 2,
    segments: [{ start: 0, end: 1, text: 'x'.repeat(9000), speaker: 2 }],
  }
  const long = await caller.text(transcribeMedia, { ...call, format: 'plain' })
  expect(long).toContain(
    '(5:03), saved as s2. Speakers are labelled from separate stereo channels (2 speakers).\n',
  )
  expect(long).toContain('[Showing the first 1200 of 9011 characters.')
  expect(long.length).toBeLessThan(2500)
})

test.each([
  ['old.avi', 'is in a format that cannot be decoded on this device'],
  ['notes.txt', 'is not an audio or video file'],
])('%s isn’t listened to', async (name, problem) => {
  home.write(name)
  expect(await caller.text(transcribeMedia, { filePath: name })).toContain(
    `Error (transcribe_media): "${name}" ${problem}`,
  )
  expect(asked).toEqual([])
})

test('silence is told, and nothing is kept of it', async () => {
  home.write('a.wav')
  transcript = {}
  expect(await caller.text(transcribeMedia, { filePath: 'a.wav' })).toBe(
    'No speech was found in "a.wav" (5:03 long).',
  )
  expect(caller.notes[0]?.saved).toEqual([])
})

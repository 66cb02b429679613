import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { Recogniser } from './recogniser.ts'

test('sound that had to wait for a busy computer is understood as well', () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-recogniser-'))
  const file = join(folder, 'speech.wav')
  execFileSync('flite', ['-voice', 'rms', '-t', 'good morning', '-o', file])
  const speech = readFileSync(file).subarray(44)
  removeFolder(folder)
  const samples = new Int16Array(speech.length / 2 + 16_000)
  for (let at = 0; at < speech.length / 2; at++) samples[at] = speech.readInt16LE(2 * at)
  expect(new Recogniser(['good morning', 'good night']).accept(samples)).toMatchObject([
    { event: 'result', text: 'good morning' },
  ])
})

test('nothing is heard in silence', () => {
  const recogniser = new Recogniser(['good morning', 'good night'])
  expect(recogniser.accept(new Int16Array(5 * 16_000))).toEqual([])
})

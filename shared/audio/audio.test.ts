import { expect, test } from 'vitest'
import { DEFAULT_SAMPLE_RATE, resampleAudio } from './index.ts'

test('a second of sound stays a second', () => {
  const second = new Float32Array(44_100)
  expect(resampleAudio(second, 44_100, DEFAULT_SAMPLE_RATE)).toHaveLength(16_000)
})

test('new samples lie on the line between their neighbours', () => {
  const samples = Float32Array.of(0, 1, 0.5)
  expect(resampleAudio(samples, 8000, 16_000)).toEqual(Float32Array.of(0, 0.5, 1, 0.75, 0.5, 0.5))
  expect(resampleAudio(samples, 8000, 8000)).toBe(samples)
  expect(resampleAudio(new Float32Array(), 8000, 16_000)).toHaveLength(0)
})

import { expect, test } from 'vitest'
import { detectProfile } from './profiles.ts'

test.each([
  ['C:\\models\\qwen\\Gemma-4.gguf', 'gemma-reasoning-planner'],
  ['/models/qwen-gemma.gguf', 'gemma-reasoning-planner'],
  ['/models/Devstral-2.gguf', 'mistral-reasoning-planner'],
  ['/models/ministral.gguf', 'mistral-reasoning-planner'],
  ['/models/qwen3.gguf', 'qwen-reasoning-planner'],
])('%s is asked as %s', (path, id) => {
  expect(detectProfile(path).id).toBe(id)
})

test('a folder tells nothing of a model', () => {
  expect(() => detectProfile('/models/qwen/other.gguf')).toThrow('No matching profile')
})

import { expect, test } from 'vitest'
import {
  llamaDownloadUrl,
  llamaFlavorTag,
  readLlamaBuildSource,
  resolveThinkingBudgetTokens,
} from './index.ts'

test.each([
  [{}, 'b9568', 'b11889', 'b11889'],
  [{ LLAMA_BINARY_TAG: 'b1', LLAMA_CUDA_TAG: '' }, 'b9568', 'b1', 'b1'],
  [{ LLAMA_BINARY_TAG: 'b1', LLAMA_CUDA_TAG: 'b2', LLAMA_OPENVINO_TAG: 'b3' }, 'b2', 'b3', 'b1'],
])('with %j the builds are %s, %s and %s', (environment, cuda, openvino, others) => {
  const source = readLlamaBuildSource(environment, '')
  expect(llamaFlavorTag('win-cuda-x64', source)).toBe(cuda)
  expect(llamaFlavorTag('win-openvino-x64', source)).toBe(openvino)
  expect(llamaFlavorTag('mac-x64', source)).toBe(others)
})

test('an archive lies below its tag, shipped builds with their makers and the others with us', () => {
  const source = readLlamaBuildSource({ LLAMA_BINARY_BASE_URL: 'https://r.example//' }, 'https://d.example')
  expect(llamaDownloadUrl('mac-x64', source)).toBe(
    'https://r.example/b11889/llama-b11889-bin-macos-x64.tar.gz',
  )
  expect(llamaDownloadUrl('win-cuda-x64', source)).toBe(
    'https://d.example/gen-ai/runtimes/b9568/llama-b9568-bin-win-cuda-x64.zip',
  )
})

test.each([
  ['high', 2048],
  ['medium', 1024],
  ['toString', 1024],
  [undefined, 1024],
])('at the level %s a model thinks for %i tokens', (level, tokens) => {
  expect(resolveThinkingBudgetTokens(level)).toBe(tokens)
})

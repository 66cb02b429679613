import fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import type { TextTaskType } from '#shared/text-tasks'
import {
  buildGenerationClientConfig,
  chunkedSummarize,
  chunkedTransform,
  clampSummarizeOutput,
  type GenerationClient,
  type GenerationRequest,
  getGeneratePromptBudget,
  getSummarizeInputBudget,
  getTransformInputBudget,
  TokenLimitStrategy,
} from './index.ts'
import { chunkByParagraphs, chunkBySentences, forceChunkByCharLimit } from './split-text.ts'

const endpoint = { host: '', port: 1, apiKey: '' }
const limitsOf = (context: number) => ({
  getContextLength: () => context,
  getMaxOutputTokens: () => buildGenerationClientConfig(endpoint, context).maxTokens ?? null,
})

describe('splitting', () => {
  const words = fc.string({ unit: 'grapheme', minLength: 1, maxLength: 30 })
  const texts = fc
    .array(fc.tuple(words, fc.constantFrom(' ', '. ', '! ', '\n', '\n\n', '\n\n\n')), { maxLength: 80 })
    .map((parts) => parts.flat().join(''))
  const withoutSpace = (text: string) => text.replace(/\s+/g, '')

  test.each([
    ['paragraphs', chunkByParagraphs],
    ['sentences', chunkBySentences],
  ])('by %s loses nothing, breaks no character and keeps to the size', (_, split) => {
    fc.assert(
      fc.property(texts, fc.integer({ min: 2, max: 200 }), (text, size) => {
        const chunks = split(text, size)
        expect(withoutSpace(chunks.join(''))).toBe(withoutSpace(text))
        for (const chunk of chunks) {
          expect(chunk.length).toBeLessThanOrEqual(size + text.length - withoutSpace(text).length)
          expect(chunk).not.toMatch(/\p{Surrogate}/u)
        }
      }),
    )
  })

  test('cuts between words only where little room is lost', () => {
    const words = (first: number) => `${'x'.repeat(first)} ${'y'.repeat(1199 - first)}`
    const lengths = (text: string) => forceChunkByCharLimit(text, 1000).map(({ length }) => length)
    expect([lengths(words(900)), lengths(words(700)), lengths(words(850).slice(0, 1000))]).toEqual([
      [900, 299],
      [1000, 200],
      [1000],
    ])
  })
})

describe('planning', () => {
  const plan = (text: string, task: TextTaskType, systemPrompt = 'x'.repeat(88), maxInputTokens = 3072) =>
    new TokenLimitStrategy().handleTokenLimit(text, systemPrompt, 8192, task, { maxInputTokens })
  const long = 'A short sentence. '.repeat(2000).trim()

  test.each<[TextTaskType, number]>([
    ['rewrite', 6000],
    ['translate', 6000],
    ['summarize', 12_000],
    ['generate', 12_000],
  ])('a long text to %s goes in chunks of up to %i characters', async (task, most) => {
    const { chunks = [], strategy } = await plan(long, task)
    expect(strategy).toBe('chunk')
    expect(chunks.join(' ')).toBe(long)
    const longest = Math.max(...chunks.map(({ length }) => length))
    expect(longest).toBeGreaterThan(most * 0.99)
    expect(longest).toBeLessThanOrEqual(most + long.length / 18)
  })

  test.each([
    ['empty lines', '\n\n', '\n\n'],
    ['empty lines of Windows', '\r\n\r\n', '\n\n'],
    ['line breaks', '\n', '\n'],
  ])('a long letter keeps its paragraphs apart by %s when it is translated', async (_, written, kept) => {
    const paragraphs = Array.from({ length: 30 }, (_, i) => `${i}. ${'Thank you very much. '.repeat(18)}Bye.`)
    const { chunks = [] } = await plan(paragraphs.join(written), 'translate')
    expect(chunks.length).toBeGreaterThan(1)
    expect(chunks.flatMap((chunk) => chunk.split(kept))).toEqual(paragraphs)
  })

  test('what can’t go in chunks is cut short', async () => {
    expect(await plan('', 'rewrite')).toMatchObject({ strategy: 'direct', prompt: '' })
    const crowded = await plan(long, 'summarize', 'x'.repeat(20_000))
    expect(crowded).toMatchObject({ strategy: 'truncate', requiresMultiStep: false })
    expect(crowded.prompt).toBe(`${long.slice(0, 100)}\n\n[Content truncated due to length]`)
  })

  test('chunks are held to what the model counts', async () => {
    // The second half has a token for each character.
    const text = `${'plain words here. '.repeat(1000)}${'密文。 '.repeat(4000)}`
    const countTokens = async (part: string) =>
      Math.ceil(part.replace(/[密文。]/g, '').length / 4 + (part.match(/[密文。]/g) ?? []).length)
    const { chunks = [] } = await new TokenLimitStrategy().handleTokenLimit(text, undefined, 0, 'summarize', {
      maxInputTokens: 3050,
      countTokens,
    })
    for (const chunk of chunks) expect(await countTokens(chunk)).toBeLessThanOrEqual(3000)
    const never = new TokenLimitStrategy().handleTokenLimit(text, undefined, 2, 'summarize', { countTokens })
    expect((await never).chunks?.join('').length).toBeGreaterThan(0)
  })

  test.each([
    [8192, [7104, 3072, 4032]],
    [4096, [3008, 1984, 1984]],
    [500, [256, 256, 256]],
    [Number.NaN, [4096, 4096, 4096]],
  ])('a model that holds %i tokens reads at most %j of them', (context, budgets) => {
    const limits = limitsOf(context)
    expect([
      getSummarizeInputBudget(limits),
      getTransformInputBudget(limits),
      getGeneratePromptBudget(limits),
    ]).toEqual(budgets)
  })

  test('a long input leaves less room to write', () => {
    const limits = limitsOf(8192)
    expect([100, 20_000, 40_000].map((input) => clampSummarizeOutput(limits, input, 0, 9999))).toEqual([
      4096, 3128, 128,
    ])
  })
})

/** A model that writes what the test says, and remembers what it was asked. */
const clientThat = (write: (request: GenerationRequest, count: number) => string) => {
  const requests: GenerationRequest[] = []
  const client: GenerationClient = {
    ...limitsOf(8192),
    generate: async (request) => {
      requests.push(request)
      const text = write(request, requests.length)
      if (text) request.callbacks.onToken?.(text)
      return { text, reasoning: '', tokenCount: 1, timeMs: 1 }
    },
  }
  return { client, requests }
}

describe('long texts', () => {
  test('a summary is made of notes; only its last request is for the person', async () => {
    const { client, requests } = clientThat((_, count) => ['one', ' ', 'three', 'all'][count - 1] ?? '')
    const chunks = [20_000, 1000, 8000].map((length) => 'x'.repeat(length))
    const written: string[] = []
    const steps: unknown[] = []
    const summary = await chunkedSummarize(
      client,
      chunks,
      { systemPrompt: 'Be brief.' },
      {
        onFinalToken: (text) => written.push(text),
        onProgress: ({ currentChunk, totalChunks }) => steps.push([currentChunk, totalChunks]),
      },
    )
    expect([summary, written]).toEqual(['all', ['all']])
    expect(requests.map(({ genConfig }) => genConfig?.maxNewTokens)).toEqual([512, 64, 300, 4096])
    expect(requests[3]).toMatchObject({ prompt: 'one\n\nthree' })
    expect(requests[3]?.systemPrompt).toMatch(/^Be brief\.\n\nThe provided text is a set of/)
    expect(steps).toEqual([
      [1, 3],
      [1, 3],
      [2, 3],
      [3, 3],
      [0, 0],
    ])
  })

  test('notes that never get shorter are condensed eight times', async () => {
    const { client, requests } = clientThat(({ prompt = '' }) => prompt)
    const chunks = ['a', 'b'].map((word) => `${word}. `.repeat(4000))
    await chunkedSummarize(client, chunks, { maxInputTokens: 3050 })
    const isCondensing = ({ systemPrompt }: GenerationRequest) => systemPrompt?.startsWith('You are consol')
    expect(requests.filter(isCondensing)).toHaveLength(8 * 2)
    expect(requests.at(-1)?.prompt?.length).toBeGreaterThan(20_000)
  })

  test('without a single note nothing is written', async () => {
    const { client, requests } = clientThat(() => ' ')
    await expect(chunkedSummarize(client, ['a', 'b'])).rejects.toThrow('all 2 map chunks produced empty')
    expect(requests).toHaveLength(2)
  })

  test('chunks are rewritten one by one, and the pieces make up the result', async () => {
    const { client } = clientThat(({ prompt = '' }) => prompt.toUpperCase())
    const written: string[] = []
    const text = await chunkedTransform(client, ['a', 'b'], {}, { onToken: (piece) => written.push(piece) })
    expect([text, written.join('')]).toEqual(['A\n\nB', 'A\n\nB'])
  })

  test.each([
    ['a list', Array.from({ length: 600 }, (_, i) => `${i}. Bread and butter`).join('\n')],
    ['one long paragraph', 'They all went home. '.repeat(600).trim()],
    [
      'a letter',
      Array.from({ length: 40 }, (_, i) => `${i} ${'Thank you. '.repeat(40)}`.trim()).join('\n\n'),
    ],
    ['Chinese', '他们都回家了。'.repeat(1500)],
  ])('%s keeps its lines when it goes to the model in chunks', async (_, text) => {
    const plan = await new TokenLimitStrategy().handleTokenLimit(text, '', 0, 'translate', {
      maxInputTokens: 1050,
    })
    const { chunks = [], breaks = [] } = plan
    expect(chunks.length).toBeGreaterThan(1)
    const { client } = clientThat(({ prompt = '' }) => prompt)
    const written: string[] = []
    const onToken = (piece: string) => void written.push(piece)
    expect(await chunkedTransform(client, chunks, { breaks }, { onToken })).toBe(text)
    expect(written.join('')).toBe(text)
  })

  test.each([
    ['chunkedSummarize', chunkedSummarize],
    ['chunkedTransform', chunkedTransform],
  ])('%s sends nothing more once it was aborted', async (_, run) => {
    let isAborted = false
    const { client, requests } = clientThat(() => {
      isAborted = true
      return 'text'
    })
    expect(await run(client, ['a', 'b'], {}, { shouldAbort: () => isAborted })).toBeNull()
    expect(requests).toHaveLength(1)
  })
})

import { beforeEach, describe, expect, it, test } from 'vitest'
import type { ContentLedgerItem } from '#shared/workflow'
import { ToolCaller } from '../testing/tool-caller.ts'
import { textTools } from './index.ts'

const [generateText, summarizeText, translateText] = textTools as [
  (typeof textTools)[number],
  (typeof textTools)[number],
  (typeof textTools)[number],
]

const source = (id: string, text: string) =>
  ({ id, kind: 'observed', label: `Label ${id}`, text, createdAt: 0 }) as ContentLedgerItem
const startWith = (...texts: string[]) => {
  const earlier = texts.map((text, index) => source(`s${index + 1}`, text))
  caller = new ToolCaller({}, { earlier })
  caller.write.mockImplementation(({ prompt = '' }) => `written: ${prompt.slice(-20)}`)
}
const asked = () => caller.write.mock.calls.map(([request]) => request)
const produced = () => caller.notes.at(-1)?.produced

let caller: ToolCaller
beforeEach(() => startWith())

describe('a text is written', () => {
  it('from the wish alone when there is nothing else', async () => {
    Object.assign(caller.host, { 'read-selected-text': () => null })
    expect(await caller.text(generateText, { prompt: 'A poem' })).toMatch(/^Generated and saved as g1 /)
    expect(asked()[0]?.prompt).toMatch(/email\.\n\nUser: A poem$/)
    expect(produced()).toMatchObject({ label: 'Generated: A poem' })
  })

  it('from as much of a long source as the model can read, and the assistant hears how much that was', async () => {
    const text = 'A line of the notes. '.repeat(3000)
    startWith(text)
    const answer = await caller.text(generateText, { prompt: 'A poem', contentRef: 's1' })
    const { prompt = '' } = asked()[0] ?? {}
    expect(prompt.length / 4).toBeLessThanOrEqual(8192)
    expect(prompt.length / 4).toBeGreaterThan(7000)
    expect(prompt).toMatch(/\n\n\[Note: Reference text was truncated to fit token limits\]$/)
    expect(answer).toContain('WARNING — INCOMPLETE SOURCE')
    expect(answer).toContain(`of ${text.length} characters`)
  })

  it('from the beginning of each of several long sources', async () => {
    startWith(...['a', 'b', 'c'].map((letter) => `${letter} `.repeat(10_000)))
    await caller.text(generateText, { prompt: 'A poem', contentRef: 's1,s2,s3' })
    const lengths = ['a', 'b', 'c'].map(
      (letter) => asked()[0]?.prompt?.match(RegExp(`(${letter} ){9,}`))?.[0].length,
    )
    expect(new Set(lengths).size).toBe(1)
    expect(lengths[0]).toBeGreaterThan(8000)
  })

  test.each([
    [{ prompt: ' ' }, /^Error: Prompt cannot be empty/],
    [{ prompt: 'word '.repeat(8000) }, /^ERROR: The prompt exceeds the token limit/],
  ])('not from %o', async (args, answer) => {
    Object.assign(caller.host, { 'read-selected-text': () => 'Selected' })
    expect(await caller.text(generateText, args)).toMatch(answer)
    expect(asked()).toEqual([])
  })
})

describe('a text is reworked', () => {
  it('as the person has it in their program when nothing was saved', async () => {
    Object.assign(caller.host, { 'read-selected-text': () => null })
    Object.assign(caller.host, { 'read-open-document': () => 'The open letter' })
    await caller.text(summarizeText, { instruction: 'Make it short' })
    expect(asked()[0]).toMatchObject({
      prompt: 'The open letter',
      systemPrompt: expect.stringMatching(/preamble\.\n\nInstruction:\nMake it short$/),
    })
    expect(produced()?.label).toBe('Summary: Make it short')
    Object.assign(caller.host, { 'read-open-document': () => null })
    expect(await caller.text(translateText, { targetLanguage: 'French' })).toMatch(/^Error: No text stored/)
  })

  it('only once the person is back where they asked for it, for which nothing else has to wait', async () => {
    Object.assign(caller.host, {
      'reach-window': () => {
        throw new Error('No window is open')
      },
      'read-selected-text': () => null,
    })
    await expect(caller.text(summarizeText)).rejects.toThrow('No window is open')
    expect(await caller.text(generateText, { prompt: 'A poem' })).toMatch(/^Generated/)
    startWith('One')
    expect(await caller.text(summarizeText)).toMatch(/^Summarized/)
  })

  it('never in the place of another one that the model has named', async () => {
    startWith('One')
    await expect(caller.text(summarizeText, { contentRef: 's9' })).rejects.toThrow(
      'no saved content with id "s9"',
    )
  })

  test.each([
    [summarizeText, { mode: 'rewrite', instruction: 'Kindly' }, 'Rewrite: Kindly', /^Transformed and saved/],
    [
      translateText,
      { targetLanguage: 'French', sourceLanguage: 'German' },
      'Translation (French)',
      /^Translated to French and saved/,
    ],
  ])('piece by piece when it is long, and people see how far it is', async (tool, args, label, answer) => {
    const words = ['first', 'second', 'third']
    startWith(words.map((word) => `${word} `.repeat(1000).trim()).join('. '))
    expect(await caller.text(tool, args)).toMatch(answer)
    const pieces = asked().map(({ prompt = '' }) => prompt)
    expect(pieces.length).toBeGreaterThan(2)
    expect(pieces.join(' ').replace(/\s+/g, ' ').split(' ')).toHaveLength(3000)
    expect(caller.progress.at(-1)).toEqual({ currentChunk: pieces.length, totalChunks: pieces.length })
    expect(produced()).toMatchObject({
      label,
      text: pieces.map((piece) => `written: ${piece.slice(-20)}`).join('\n\n'),
    })
  })

  it('up to a million characters', async () => {
    startWith('x '.repeat(500_000))
    caller.write.mockReturnValue('Short')
    expect(await caller.text(summarizeText)).toMatch(/^Summarized and saved as g1 \(5 characters\)/)
    startWith(`${'x '.repeat(500_000)}x`)
    expect(await caller.text(summarizeText)).toMatch(/^Error: Input is too large/)
  })

  it('or not at all: what breaks off in the middle is no result', async () => {
    startWith('word '.repeat(10_000))
    caller.write.mockReturnValueOnce('Half').mockImplementation(() => {
      throw new Error('fetch failed')
    })
    expect(await caller.text(translateText, { targetLanguage: 'French' })).toBe(
      'Failed to translate text: fetch failed',
    )
    expect(produced()).toBeUndefined()
  })
})

import { beforeEach, describe, expect, it, test } from 'vitest'
import type { ContentLedgerItem } from '#shared/workflow'
import { ToolCaller } from '../testing/tool-caller.ts'
import { combineContentItems } from './combine.ts'
import {
  type ContentCall,
  contentTools,
  describeTransformResult,
  MAX_FILE_READ_BYTES,
  referenceLossNote,
  respondToUser,
  SavedContent,
  TOOL_RESULT_CAP,
  truncateToolResultText,
} from './index.ts'

const newCall = (): ContentCall => ({ callId: 'call1', notes: { saved: [], consumedIds: new Set() } })
const observed = (text: string, label = text) => ({ kind: 'observed', label, text }) as const
const generated = (text: string, label = text) => ({ kind: 'generated', label, text }) as const

let content: SavedContent
let call: ContentCall
beforeEach(() => {
  content = new SavedContent()
  call = newCall()
})

describe('ids', () => {
  it('count what was read and what was written apart, and are never given twice', () => {
    const ids = [observed('a'), observed('b'), generated('c'), observed('d')].map(
      (item) => content.registerContent(call, item).id,
    )
    expect(ids).toEqual(['s1', 's2', 'g1', 's3'])
    expect([call.notes.saved.length, call.notes.produced?.id]).toEqual([4, 'g1'])
    for (let index = 0; index < 100; index++) content.registerContent(null, observed('x'))
    expect([content.items.length, content.getContentItems('s1'), content.items.at(-1)?.id]).toEqual([
      100,
      [],
      's103',
    ])
  })

  it('go on after those of an earlier day', () => {
    const earlier = [{ id: 's4', text: 'a' }, { id: 'g2', text: 'b' }, { id: 'x3', text: 'c' }, { id: 's9' }]
    content = new SavedContent(earlier)
    expect(content.items.map(({ id, kind, label }) => [id, kind, label])).toEqual([
      ['s4', 'observed', 'Restored: s4'],
      ['g2', 'generated', 'Restored: g2'],
      ['x3', 'generated', 'Restored: x3'],
    ])
    content.restoreStoredContent([{ id: 's4', text: 'changed' }])
    expect([observed('d'), generated('e')].map((item) => content.registerContent(null, item).id)).toEqual([
      's5',
      'g4',
    ])
    expect(content.resolveTransformSource(call, undefined)).toMatchObject({ text: 'd', label: 'selected' })
  })
})

describe('the text that a tool takes', () => {
  const resolve = (text?: string, reference?: string) => {
    call = newCall()
    const { source } = content.resolveStoredContent(call, text, reference)
    return [source, [...call.notes.consumedIds].join()]
  }

  it('is the one that is named, then its own, then the last', () => {
    expect(resolve()).toEqual(['none', ''])
    content.registerContent(null, observed('read'))
    expect(resolve()).toEqual(['selected', 's1'])
    content.storeConversationTurn('User message 1', 'x'.repeat(TOOL_RESULT_CAP + 1))
    expect(resolve()).toEqual(['gathered:s2', 's2'])
    content.registerContent(null, generated('written'))
    expect(resolve()).toEqual(['generated', 'g1'])
    expect(resolve('own')).toEqual(['arg', ''])
    expect([resolve('own', 's9'), resolve(undefined, 's9')]).toEqual([
      ['arg', ''],
      ['none', ''],
    ])
    expect(resolve('own', 's1; s9 g1')).toEqual(['ref:s1+g1', 's1,g1'])
  })

  it('is never the last one written when it is to be changed', () => {
    expect(content.resolveTransformSource(call, 's1')).toBeNull()
    content.registerContent(null, observed('read'))
    content.registerContent(null, generated('written'))
    expect(content.resolveTransformSource(call, undefined)).toMatchObject({ text: 'read', items: [] })
    expect(content.resolveTransformSource(call, 'g1')).toMatchObject({ text: 'written', label: 'ref:g1' })
  })

  it('is none that is reached by its id alone', () => {
    content.saveLargeResult(call, 'mcp__a__b', 'x'.repeat(MAX_FILE_READ_BYTES + 1))
    content.saveLargeResult(call, 'mcp__a__b', 'x'.repeat(TOOL_RESULT_CAP + 1))
    expect(call.notes.saved).toMatchObject([
      { id: 's1', label: `Result of mcp__a__b (first ${MAX_FILE_READ_BYTES} chars)`, byRefOnly: true },
    ])
    expect([resolve(), call.notes.produced]).toEqual([['none', ''], undefined])
  })
})

const item = (id: string, text: string, url?: string) =>
  ({
    id,
    kind: 'observed',
    label: `Label ${id}`,
    text,
    createdAt: 0,
    ...(url && { url }),
  }) as ContentLedgerItem

it('puts several texts together, cut alike when there is little room', () => {
  const items = [item('s1', 'a'.repeat(50), 'https://a.example'), item('s2', 'b'.repeat(50))]
  const whole = combineContentItems(items)
  expect(whole.split('\n')).toEqual([
    'Top sources:',
    's1. Label s1 — https://a.example',
    's2. Label s2',
    '',
    '----- s1: Label s1 (https://a.example) -----',
    'a'.repeat(50),
    '',
    '----- s2: Label s2 -----',
    'b'.repeat(50),
  ])
  const fixed = whole.length - 100 + 2 * '\n[s1 truncated]'.length
  const cut = combineContentItems(items, fixed + 20)
  expect(cut).toHaveLength(fixed + 20)
  expect(cut).toContain(`\n${'a'.repeat(10)}\n[s1 truncated]\n`)
  expect(combineContentItems(items, fixed)).toBe(whole)
  expect(combineContentItems(items.slice(0, 1), 1)).toBe('a'.repeat(50))
})

describe('what the model reads of a long text', () => {
  it('is its beginning and its end, and where the rest is', () => {
    const text = `${'a'.repeat(TOOL_RESULT_CAP)}b`
    expect(truncateToolResultText(text.slice(1))).toBe(text.slice(1))
    const [head, ...rest] = truncateToolResultText(text, [item('s1', text)]).split('\n\n')
    expect(head).toBe('a'.repeat(4500))
    expect(rest).toEqual([
      `[...truncated, ${text.length} chars total. The full text is saved as "s1": call get_stored_content with contentRef "s1" and from=4500 to read on.]`,
      `${'a'.repeat(899)}b`,
    ])
    expect(truncateToolResultText(text, [item('s1', 'other')])).not.toContain('from=')
    expect(truncateToolResultText(text)).not.toContain('get_stored_content')
  })

  test.each([
    [1200, '\n----- END -----'],
    [1201, '\n…(+1 more characters, all saved as g1)\n----- END -----'],
  ])('is 1200 characters of one that was written, out of %i', (length, end) => {
    const answer = describeTransformResult('Generated', item('g1', 'x'.repeat(length)), 'Note.')
    expect(answer).toContain(`Generated and saved as g1 (${length} characters). Note.\n\n----- g1 -----\n`)
    expect(answer).toContain(`${'x'.repeat(1200)}${end}\n\nThis is now the stored content (id g1).`)
  })

  test.each([
    [true, 81, /^Note: the reference text was trimmed to 81% \(81 of 100/],
    [true, 80, /^WARNING — INCOMPLETE SOURCE: only 80%/],
    [true, 100, /^$/],
    [false, 10, /^$/],
  ])('comes with a warning when much is missing: %s, %i', (isTruncated, kept, note) => {
    expect(referenceLossNote(isTruncated, 100, kept)).toMatch(note)
  })
})

it('answers with nothing but what the model has named', async () => {
  const caller = new ToolCaller({}, { earlier: [item('s1', 'Saved')] })
  expect(await caller.text(respondToUser, { message: 'Here:', contentRef: 's9' })).toContain(
    'no saved content',
  )
  expect(await caller.text(respondToUser, { message: 'Done', contentRef: 'none' })).toBe('Done')
  expect(caller.notes.map(({ reply }) => reply?.said)).toEqual([undefined, 'Done'])
})

it('lets the model read saved texts piece by piece', async () => {
  const [getStoredContent, listStoredContent] = contentTools
  const text = Array.from({ length: 3000 }, (_, index) => index).join(' ')
  const caller = new ToolCaller({}, { earlier: [item('s1', text)] })
  if (!getStoredContent || !listStoredContent) throw new Error('A tool is missing')
  expect(await caller.text(listStoredContent)).toBe(`s1: Label s1 (${text.length} characters)`)
  let read = ''
  let from: string | undefined = '0'
  while (from !== undefined) {
    const answer: string = await caller.text(getStoredContent, { contentRef: 's1', from })
    expect(answer.length).toBeLessThanOrEqual(TOOL_RESULT_CAP)
    read += /-----\n([^-]*)\n-----/.exec(answer)?.[1] ?? ''
    from = /from=(\d+)/.exec(answer)?.[1]
  }
  expect(read).toBe(text)
  expect(await caller.text(getStoredContent, { contentRef: 's7' })).toContain('no saved content with id "s7"')
})

import { expect, test } from 'vitest'
import {
  type ContentLedgerItem,
  getWorkflowStepTitle,
  mergeContentLedger,
  reconstructConversationFromTrace,
  toolNameRegex,
  WorkflowTools,
} from './index.ts'

test.each([
  ['executing-start', 'read_user_file', "Reading a user's file"],
  ['completed', 'respond_to_user', 'Responding'],
  ['executing-start', 'mcp__mail__send', 'Working'],
  ['executing-org-block', undefined, 'Blocked by organization policy'],
  ['thinking', 'constructor', 'Thinking'],
])('the step of status %s with tool %s is called "%s"', (status, tool, title) => {
  expect(getWorkflowStepTitle(status, tool)).toBe(title)
})

test('a tool whose name begins like another one gets its own title', () => {
  const answer = 'I used click_element_by_index and click_element.'
  expect(answer.replace(toolNameRegex, (name) => WorkflowTools[name as keyof typeof WorkflowTools])).toBe(
    'I used Click a highlighted element and Click an element.',
  )
})

const item = (number: number, more?: Partial<ContentLedgerItem>): ContentLedgerItem => ({
  id: `g${number}`,
  kind: 'generated',
  label: `Text ${number}`,
  text: 'text',
  createdAt: number,
  ...more,
})
const many = (count: number, more?: Partial<ContentLedgerItem>) =>
  Array.from({ length: count }, (_, at) => item(at, more))

test.each<[string, ContentLedgerItem[], string[], string | null]>([
  ['the oldest goes', many(41), [], 'g0'],
  ['what was only read goes first', [...many(40), item(99, { id: 's1', kind: 'observed' })], [], 's1'],
  ['what a step refers to stays', many(41), ['g0'], 'g1'],
  ['nothing goes that everything refers to', many(41), many(41).map(({ id }) => id), null],
  [
    'one that is too long by itself takes no other with it',
    [item(1), item(99, { id: 's1', kind: 'observed', text: 'x'.repeat(400_001) })],
    ['s1'],
    's1',
  ],
  ['too many characters count as well', many(3, { text: 'x'.repeat(150_000) }), [], 'g0'],
])('of too many texts, %s', (_, items, referenced, dropped) => {
  const kept = mergeContentLedger(items, [], referenced).map(({ id }) => id)
  expect(items.map(({ id }) => id).filter((id) => !kept.includes(id))).toEqual(dropped ? [dropped] : [])
})

test('an empty text takes no other one’s place', () => {
  expect(mergeContentLedger([item(1)], [item(1, { text: '' })])).toEqual([item(1)])
})

test('a trace without ids gives a conversation whose calls and results belong together', () => {
  const [ai, tool] = reconstructConversationFromTrace([
    { role: 'system', content: 'Be brief' },
    { role: 'assistant', content: '', toolCalls: [{ name: 'read_user_file', args: null }] },
    { role: 'tool', content: 'Notes', name: 'read_user_file' },
  ])
  expect(ai?.data.tool_calls).toEqual([{ id: 'call_1', name: 'read_user_file', args: {}, type: 'tool_call' }])
  expect(tool?.data).toMatchObject({ tool_call_id: 'call_1', content: 'Notes' })
})

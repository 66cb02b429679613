import { expect, test } from 'vitest'
import type { AiHistorySession } from '#shared/ai-history'
import { workedMs } from '#shared/lib/testing'
import { i18n } from '#shared/localization'
import type { WorkflowStep } from '#shared/workflow'
import {
  extractResultUrls,
  fenceJsonBlocks,
  getVisibleStepArgEntries,
  getWorkflowResultData,
  getWorkflowStepDisplayContent,
  restorePanelHistoryTurns,
  restoreStepsForDisplay,
  splitUrls,
  stepSubtitle,
  workflowBlockMessage,
} from './index.ts'

let steps = 0
const step = (toolName: string, rest: Partial<WorkflowStep> = {}): WorkflowStep => {
  steps += 1
  return { id: `${steps}`, index: steps, title: toolName, status: 'success', toolName, timestamp: 0, ...rest }
}

test('addresses are told from the sentences around them', () => {
  expect(splitUrls('See (https://a.test/x). Or http://!')).toEqual([
    { text: 'See (' },
    { text: 'https://a.test/x', url: 'https://a.test/x' },
    { text: '). Or http://!' },
  ])
  const many = Array.from({ length: 15 }, (_, index) => `https://a.test/${index}`).join(' ')
  expect(extractResultUrls(`https://A.test/ https://a.test ${many}`)).toHaveLength(10)
  expect(
    extractResultUrls(JSON.stringify({ pages: [{ url: 'https://a.test' }, 'https://b.test,'] })),
  ).toEqual(['https://a.test', 'https://b.test'])
})

const block = (value: unknown) => `\`\`\`json\n${JSON.stringify(value, null, 2)}\n\`\`\``

test.each([
  ['{"a":1}', block({ a: 1 })],
  ['"[1]"', block([1])],
  ['Found:\n{\n "a}": [1,\n 2]\n}\nDone', `Found:\n${block({ 'a}': [1, 2] })}\nDone`],
  ['[x] done\n{"a"', '[x] done\n{"a"'],
  ['```\n{"a":1}\n```', '```\n{"a":1}\n```'],
  ['12', '12'],
])('JSON in %j becomes a block of code', (text, fenced) => {
  expect(fenceJsonBlocks(text)).toBe(fenced)
})

test('a text that only looks like JSON keeps nobody waiting', () => {
  const began = workedMs()
  for (const line of [
    '[1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,',
    '[INFO] all is well [done]',
    '{"a":[',
    `${'['.repeat(99)}`,
  ])
    expect(fenceJsonBlocks(`Log\n${`${line}\n`.repeat(400_000 / line.length)}`)).toContain(line)
  extractResultUrls(`https://a.test${'.'.repeat(400_000)}x`)
  expect(workedMs() - began).toBeLessThan(5000)
})

test('a run tells what it made, where, and on which pages', () => {
  const done = [
    step('create_directory', { toolArgs: { dirPath: 'C:\\Work\\May' } }),
    step('write_user_file', { toolArgs: { filePath: 'a.txt' }, producedFilePath: 'C:\\Work\\a.txt' }),
    step('write_user_file', { toolArgs: { filePath: 'C:\\Work\\b.txt' }, status: 'failed' }),
    step('edit_user_file', { toolArgs: { filePath: 'C:\\Work\\a.txt' } }),
    step('read_user_file', { toolArgs: { filePath: 'D:\\notes.txt' } }),
    step('list_directory', { toolArgs: { dirPath: 'C:\\Work' } }),
    step('open_webpage', { toolArgs: { url: 'https://find.test/search?q=red%20lamp' } }),
    step('web_search', { resultSummary: 'https://ad.test\nTop sources: https://shop.test/lamp' }),
  ]
  expect(getWorkflowResultData(done)).toEqual({
    producedOutput: undefined,
    fileTargets: [
      { path: 'C:\\Work\\May', name: 'May', isDirectory: true },
      { path: 'C:\\Work\\a.txt', name: 'a.txt', isDirectory: false },
    ],
    folderTargets: [
      { path: 'C:\\Work', name: 'Work' },
      { path: 'D:\\', name: 'D:' },
    ],
    browserLinks: [
      { url: 'https://find.test/search?q=red%20lamp', label: 'find.test: red lamp' },
      { url: 'https://shop.test/lamp', label: 'shop.test/lamp' },
    ],
  })
})

test('pages that nobody noted still make a browser session', () => {
  const links = (...steps: WorkflowStep[]) => getWorkflowResultData(steps).browserLinks
  expect(links(step('web_search', { resultSummary: 'Nothing found' }))).toEqual([{}])
  expect(links(step('web_search', { status: 'failed' }))).toEqual([])
})

test('a text is the result only while it has gone nowhere', () => {
  const written = step('generate_text', { producedContent: 'Dear Ada' })
  const outputOf = (...more: WorkflowStep[]) => getWorkflowResultData([written, ...more]).producedOutput
  expect(outputOf(step('list_directory'))).toBe('Dear Ada')
  expect(outputOf(step('paste_content', { status: 'failed' }))).toBe('Dear Ada')
  expect(outputOf(step('paste_content'))).toBeUndefined()
  const reply = { producedContent: 'Say so.\n[Show me](norvanta-help:tour/panel)' }
  expect(outputOf(step('respond_to_user', reply))).toBe('Say so.')
})

test.each([
  ['summarize_text', '', 'Short', { markdownOutput: 'Short', resultText: '', resultVariant: 'markdown' }],
  ['run_command', '', ' ok ', { markdownOutput: '', resultText: 'ok', resultVariant: 'raw' }],
  ['mcp__mail__send', '', 'ok', { markdownOutput: '', resultText: 'ok', resultVariant: 'markdown' }],
  ['run_command', '', '[1]', { markdownOutput: '', resultText: '[1]', resultVariant: 'markdown' }],
])('%s with the result %j%j is shown in its way', (toolName, output, result, shown) => {
  expect(getWorkflowStepDisplayContent(toolName, output, result)).toEqual(shown)
})

const session = (rest: Partial<AiHistorySession>): AiHistorySession => ({
  id: 'session',
  title: 'Lamps',
  messages: [],
  createdAt: '2026-05-01T08:00:00Z',
  updatedAt: '2026-05-01T09:00:00Z',
  source: 'workflow',
  isComplete: true,
  metadata: { schemaVersion: 1 },
  ...rest,
})

test('a run of an earlier day comes back with all that belongs to its steps', () => {
  const call = (id: string | undefined, name: string) => ({ id, name, args: {} })
  const metadata = {
    schemaVersion: 1 as const,
    workflowSteps: [
      step('type_stored_content', { toolArgs: { contentRef: 'G1' }, consumedContentIds: ['g1'] }),
      step('run_command', { status: 'running' }),
      step('run_command', { toolCallId: 'known' }),
      'damaged',
    ],
    contentItems: [{ id: 'g1', kind: 'generated', label: 'Letter', text: 'Dear Ada', createdAt: 0 }],
    modelTrace: [
      {
        role: 'assistant' as const,
        content: '',
        reasoning: ' Both. ',
        toolCalls: [call('known', 'run_command'), call(undefined, 'run_command')],
      },
      { role: 'tool' as const, content: 'first', name: 'run_command', toolCallId: 'known' },
    ],
  }
  const restored = restoreStepsForDisplay(session({ metadata }))
  expect(restored.map(({ status, thinking, resultSummary }) => [status, thinking, resultSummary])).toEqual([
    ['success', undefined, undefined],
    ['failed', 'Both.', 'first'],
    ['success', 'Both.', 'first'],
  ])
  const [typed] = restored
  if (!typed) return
  expect(typed.contentRefs).toMatchObject([{ id: 'g1', role: 'consumed', text: 'Dear Ada' }])
  // The text itself is shown instead of its id.
  expect([getVisibleStepArgEntries(typed), stepSubtitle(typed)]).toEqual([[], 'Dear Ada'])
})

test('each step stands under the question that it belongs to', () => {
  const at = (time: string) => `2026-05-01T${time}:00Z`
  const message = (role: 'user' | 'assistant', content: string, time: string) => ({
    id: time,
    role,
    content,
    timestamp: at(time),
  })
  const goal = `Sort these

The user attached the following files and folders to use as context. Use your file tools:
- Folder: C:\\Bills
- File: C:\\list.txt`
  const workflowSteps = ['07:00', '08:30', '09:30'].map((time) =>
    step('run_command', { title: time, timestamp: Date.parse(at(time)) }),
  )
  const metadata = { schemaVersion: 1 as const, workflowSteps }
  const messages = [
    message('user', goal, '08:00'),
    message('assistant', 'Sorted. ', '08:40'),
    message('user', 'And now?', '09:00'),
  ]
  const shown = restorePanelHistoryTurns(session({ messages, metadata })).map((turn) => [
    turn.prompt,
    turn.reply,
    turn.attachments?.map(({ kind, name }) => `${kind} ${name}`),
    turn.steps.map(({ title }) => title),
  ])
  expect(shown).toEqual([
    ['Sort these', 'Sorted.', ['folder Bills', 'file list.txt'], ['07:00', '08:30']],
    ['And now?', undefined, undefined, ['09:30']],
  ])
  expect(restorePanelHistoryTurns(session({ metadata }))).toMatchObject([
    { prompt: 'Lamps', steps: { length: 3 } },
  ])
})

test('a refused tool says who refused it, and who can change that', () => {
  const params = { toolName: 'Type text', appOrDomain: 'Mail', rulePrompt: 'No mail' }
  const told = (shown: object) => workflowBlockMessage(i18n.t, 'executing-org-block', { ...shown })
  expect(told(params)).toBe(
    'Cannot Type text because interacting with Mail is blocked by the organization. Organization rule: "No mail" Your organization admin can change this rule.',
  )
  expect(told({ toolName: 'Type text' })).toBe(
    "Cannot Type text because it is blocked by your organization's automation rules. Your organization admin can change this rule.",
  )
  expect(workflowBlockMessage(i18n.t, 'executing-destructive-block', { elementName: 'Delete all' })).toBe(
    'Interacting with Delete all is blocked. Please review and perform this action manually.',
  )
})

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { workedMs } from '#shared/lib/testing'
import type { WorkflowStep } from '#shared/workflow'
import { useWorkflowStore } from '../store/index.ts'
import {
  splitStepsForDisplay,
  WorkflowFailureView,
  WorkflowMarkdownView,
  WorkflowRunHeader,
  WorkflowStepsSummary,
  WorkflowTurnContent,
} from './index.ts'

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  useWorkflowStore.getState().reset()
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

const step = (id: string, rest: Partial<WorkflowStep> = {}): WorkflowStep => ({
  id,
  index: 0,
  title: id,
  status: 'success',
  toolName: 'copy_path',
  timestamp: 0,
  toolArgs: { source: `C:\\${id}.pdf` },
  ...rest,
})

test('an answer loads nothing by itself, and leads nowhere but to the web', () => {
  const text = `<!-- for the
assistant --> ![Chart](https://evil.test/?secret=1) [Home](/devices) [Run](javascript:alert(1))
See https://a.test/page.
[Settings](norvanta-help:action/open-settings)`
  const { container } = show(<WorkflowMarkdownView content={text} />)
  expect(container.textContent).toBe('Chart Home Run\nSee https://a.test/page.\nSettings')
  expect(container.querySelector('img')).toBeNull()
  const links = [...container.querySelectorAll('a')].map(({ href, rel }) => [href, rel])
  expect(links).toEqual([
    ['https://evil.test/?secret=1', 'noopener noreferrer'],
    ['https://a.test/page', 'noopener noreferrer'],
  ])
})

test.each([
  ['nested deeper than anybody writes', '> '.repeat(3000)],
  ['nested in lists', '+ '.repeat(3000)],
  ['nested in lists by dashes', `${'- '.repeat(3000)}end`],
  ['nested in lists by numbers', `> ${'1. '.repeat(3000)}end`],
  ['nested behind what only looks like code', `        \`\`\`\n${'>'.repeat(19_000)}`],
  ['nested a little in each line', `${'- '.repeat(20)}end\n`.repeat(400)],
  ['as long as a file', '**word** '.repeat(40_000)],
  ['full of comments without an end', '<!--'.repeat(250_000)],
])('a text that is %s is shown as it is, at once', (_, text) => {
  const began = workedMs()
  const { container } = show(<WorkflowMarkdownView content={text} />)
  expect(container.textContent).toBe(text.trimEnd())
  expect(workedMs() - began).toBeLessThan(3000)
})

test('the pages of a run open in the browser of the assistant, and those of outside tools do not', async () => {
  const opened: unknown[] = []
  let isBroken = false
  const answers = {
    'browser-open': async (pages: unknown) => {
      opened.push(pages)
      if (isBroken) throw new Error('No window')
    },
  }
  Object.assign(window, { norvanta: new FakeBridge(answers) })
  const found = { resultSummary: 'Top sources: https://a.test/1 https://www.b.test/' }
  const steps = [
    step('search', { ...found, toolName: 'web_search' }),
    step('mail', { ...found, toolName: 'mcp__mail__find' }),
  ]
  show(<WorkflowTurnContent prompt="" steps={steps} />)
  const session = screen.getByRole('button', { name: 'Browser session' })
  fireEvent.click(session)
  fireEvent.click(session)
  await vi.waitFor(() => expect(session.hasAttribute('aria-disabled')).toBe(false))
  const urls = ['https://a.test/1', 'https://www.b.test/']
  expect(opened.splice(0)).toEqual([{ urls }])

  fireEvent.click(screen.getByRole('button', { name: /^Ran 2 steps/ }))
  fireEvent.click(screen.getByRole('button', { name: /Search the web/ }))
  isBroken = true
  fireEvent.click(screen.getByRole('button', { name: 'b.test' }))
  await vi.waitFor(() => expect(useAlertsStore.getState().error).toBe("Couldn't open the browser."))
  expect(opened).toEqual([{ url: urls[1], urls }])
  fireEvent.click(screen.getByRole('button', { name: /mail/i }))
  expect(screen.getByRole<HTMLAnchorElement>('link', { name: 'b.test' }).href).toBe(urls[1])
})

test('each step is named, and shows what it was given and what came of it', () => {
  const steps = [step('a'), step('b', { resultSummary: 'Copied.' }), step('c', { status: 'running' })]
  const { nodes } = splitStepsForDisplay(steps)
  const live = {
    status: { requestId: 'run', status: 'executing-start', timestamp: 0 } as const,
    isRunning: true,
  }
  show(<WorkflowStepsSummary nodes={nodes} live={live} />)
  fireEvent.click(screen.getByRole('button', { name: /Copying a file or folder/ }))
  const rows = screen.getAllByRole('listitem').map(({ textContent }) => textContent)
  expect(rows).toEqual([
    'Copy a file or foldera.pdf',
    'Copy a file or folderb.pdf',
    'Copying a file or folderc.pdf',
  ])
  fireEvent.click(screen.getByRole('button', { name: 'Copy a file or folder b.pdf' }))
  for (const text of ['copy_path', 'From', 'C:\\b.pdf', 'Result', 'Copied.']) screen.getByText(text)
})

test.each([
  [['declined'], 'Not allowed'],
  [['success', 'declined'], 'Ran 1 step, 1 not allowed'],
  [['success', 'failed', 'declined'], 'Ran 2 steps, 1 failed, 1 not allowed'],
] as const)('a step that the person did not allow has not failed: %o', (statuses, summary) => {
  const steps = statuses.map((status, index) => step(`${index}`, { status }))
  show(<WorkflowStepsSummary nodes={splitStepsForDisplay(steps).nodes} />)
  fireEvent.click(screen.getByRole('button', { name: summary }))
  const row = screen.getAllByRole('listitem').at(-1)
  expect(row?.textContent).toMatch(/^Not allowed: Copy a file or folder/)
})

test('what the assistant thought can be read of runs that are over, once for all that came of it', () => {
  const thought = { thinking: 'Both are needed.', restored: true }
  const { nodes } = splitStepsForDisplay([
    step('a', thought),
    step('b', thought),
    step('c', { thinking: 'Now' }),
  ])
  show(<WorkflowStepsSummary nodes={nodes} />)
  fireEvent.click(screen.getByRole('button', { name: 'Ran 3 steps' }))
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    'ThoughtBoth are needed.',
    'Copy a file or foldera.pdf',
    'Copy a file or folderb.pdf',
    'Copy a file or folderc.pdf',
  ])
})

test('only the steps that changed are drawn anew', () => {
  const steps = Array.from({ length: 200 }, (_, index) => step(`${index}`))
  const read = vi.fn((target: WorkflowStep, name: string | symbol) => Reflect.get(target, name))
  const watched = steps.map((one) => new Proxy(one, { get: read }))
  const list = (last: WorkflowStep) => (
    <WorkflowStepsSummary nodes={splitStepsForDisplay([...watched, last]).nodes} />
  )
  const { update } = show(list(step('last', { status: 'running' })))
  fireEvent.click(screen.getByRole('button', { name: 'Ran 201 steps' }))
  read.mockClear()
  update(list(step('last')))
  expect(read.mock.calls.filter(([, name]) => name === 'toolArgs')).toEqual([])
})

test.each([
  [59, '59s'],
  [61, '1m 1s'],
  [3599, '59m 59s'],
  [3600, '1h 0m'],
  [-5, '0s'],
])('%i seconds after its start a run says %s', (seconds, text) => {
  vi.useFakeTimers({ now: 10_000_000 })
  const status = { requestId: 'run', status: 'planning', timestamp: 0 } as const
  const run = { status, startedAt: Date.now() - 1000 * seconds, isRunning: true }
  show(<WorkflowRunHeader nodes={[]} run={run} />)
  screen.getByText(text)
})

test('a run’s button keeps its name while it has the focus, and is read out only once', () => {
  vi.useFakeTimers({ now: 10_000_000 })
  const status = { requestId: 'run', status: 'planning', timestamp: 0 } as const
  show(<WorkflowRunHeader nodes={[]} run={{ status, startedAt: Date.now(), isRunning: true }} />)
  const nameAfter = (ms: number) => {
    act(() => vi.advanceTimersByTime(ms))
    let heard = ''
    const listen = (name: string) => {
      heard = name
      return true
    }
    screen.getByRole('button', { name: listen })
    return heard
  }
  expect(nameAfter(0), 'Who sees it sees that something goes on').not.toBe(nameAfter(3000))
  act(() => screen.getByRole('button').focus())
  const focused = nameAfter(0)
  expect([nameAfter(3000), nameAfter(3000)]).toEqual([focused, focused])
})

test.each([
  [{ errorReason: 'GPU_DRIVER_CRASH', errorCode: 'SERVER_LOST' }, /graphics driver/, true],
  [{ errorCode: 'UNSUPPORTED_DEVICE' }, /aren't supported/, false],
  [{}, /Something went wrong/, true],
] as const)('a failure with %o says what can be done', (codes, text, canRetry) => {
  const data = { requestId: 'run', status: 'failed', timestamp: 0, ...codes } as const
  show(<WorkflowFailureView data={data} retry={<button type="button">Retry</button>} />)
  screen.getByText(text)
  expect(screen.queryByRole('button') !== null).toBe(canRetry)
})

test('the answer’s button copies the text that the run wrote along with it', async () => {
  const copied: string[] = []
  Object.assign(window, { norvanta: new FakeBridge({ 'computer-copy-text': (text) => copied.push(text) }) })
  const steps = [
    step('text', { toolName: 'generate_text', producedContent: 'Dear Ada' }),
    step('reply', { toolName: 'respond_to_user', title: 'Here it is.' }),
  ]
  show(<WorkflowTurnContent prompt="Write" steps={steps} />)
  fireEvent.click(screen.getByRole('button', { name: 'Copy' }))
  expect(copied).toEqual(['Here it is.\n\nDear Ada'])
})

import type { App, Dialog } from 'electron'
import { expect, test, vi } from 'vitest'
import { forgetListeners, invokeFromPage } from '#main/shell/testing'
import { type AiHistoryService, registerHistoryRequests } from './index.ts'

test('whoever deletes something of the history also has the conversations behind it removed', async () => {
  const done: string[] = []
  registerHistoryRequests({
    history: {
      deleteSessions: async () => done.push('deleted'),
      clearAll: async () => done.push('cleared'),
    } as unknown as AiHistoryService,
    dialog: {} as Dialog,
    app: {} as App,
    forgetConversations: async (ids) => void done.push(`forgotten ${ids}`),
    findRunBySession: async () => null,
  })
  await invokeFromPage('ai-history-delete', [['a']])
  await invokeFromPage('ai-history-clear', [])
  expect(done).toEqual(['deleted', 'forgotten a', 'cleared', 'forgotten null'])
})

test('the log tells once of each session that somebody looks for in vain, and of the run behind it', async () => {
  forgetListeners()
  const told: unknown[] = []
  for (const method of ['warn', 'info'] as const)
    vi.spyOn(console, method).mockImplementation((...text) => void told.push([method, text.join(' ')]))
  const runs: Readonly<Record<string, string>> = { done: 'success', stopped: 'interrupted' }
  registerHistoryRequests({
    history: {
      ensureLoaded: async () => ['other'],
      getSession: () => undefined,
      getCurrentUserId: () => 'ada',
    } as unknown as AiHistoryService,
    dialog: {} as Dialog,
    app: {} as App,
    forgetConversations: async () => undefined,
    findRunBySession: async (id) =>
      runs[id]
        ? ({ task: { id: 't', name: 'News' }, run: { id: 'r', status: runs[id], firedAt: 0 } } as never)
        : null,
  })
  for (const id of ['gone', 'gone', 'done', 'stopped'])
    expect(await invokeFromPage('ai-history-session', [id])).toBeNull()
  await vi.waitFor(() => expect(told).toHaveLength(3))
  const run = 'task "News" \\(t\\), run r status=%s fired=1970-01-01T00:00:00.000Z \\(user=ada, 1 session'
  expect(told).toEqual([
    ['warn', expect.stringContaining('gone not found (user=ada, 1 session(s) in history)')],
    ['warn', expect.stringMatching(`done is missing for a successful run.*${run.replace('%s', 'success')}`)],
    ['info', expect.stringMatching(`stopped was never persisted.*${run.replace('%s', 'interrupted')}`)],
  ])
})

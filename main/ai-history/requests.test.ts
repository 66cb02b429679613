import type { App, Dialog } from 'electron'
import { expect, test } from 'vitest'
import { invokeFromPage } from '#main/shell/testing'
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
  })
  await invokeFromPage('ai-history-delete', [['a']])
  await invokeFromPage('ai-history-clear', [])
  expect(done).toEqual(['deleted', 'forgotten a', 'cleared', 'forgotten null'])
})

import { beforeEach, expect, test } from 'vitest'
import type { MainWindow } from '#main/shell/ipc'
import { forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import type { FeedbackDetails } from '#shared/ipc'
import { RunFeedback } from './index.ts'

let asked: Record<string, unknown>[]
beforeEach(() => {
  forgetListeners()
  asked = []
  const send = (_channel: string, order: { requestId: string }) => {
    asked.push(order)
    const { requestId } = order
    const outcome = { requestId, operation: 'create', succeeded: true, feedbackId: 'thanks' } as const
    queueMicrotask(() => sendFromPage('usage-feedback-outcome', [outcome]))
  }
  const mainWindow = { isDestroyed: () => false, webContents: { send } } as unknown as MainWindow
  const run = { lastGoal: 'Delete my letters', steps: [{ toolName: 'delete_path' }, {}] }
  new RunFeedback({ mainWindow }, run).initializeListeners()
})

test('a rating goes out by itself, and what the run was about only when the person wants it to', async () => {
  await expect(invokeFromPage('usage-rate-run', [true])).resolves.toBe('thanks')
  const describe = (details: FeedbackDetails) => invokeFromPage('usage-describe-rating', ['thanks', details])
  await expect(describe({ text: 'Fast!', includesRun: false })).resolves.toBe(true)
  await describe({ text: '', includesRun: true })
  expect(asked.map(({ request }) => request)).toEqual([
    { isPositive: true },
    { feedbackText: 'Fast!' },
    { prompt: 'Delete my letters', toolNames: ['delete_path'] },
  ])
})

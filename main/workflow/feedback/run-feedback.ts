import { handleIpcInvoke, type MainWindow, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { WorkflowFeedback } from '#shared/cloud'
import type { FeedbackDetails, FeedbackOutcome } from '#shared/ipc'
import { createUUID, PendingRequests } from '#shared/lib'
import type { WorkflowStep } from '#shared/workflow'

/** The window may be closed, or its cloud away. */
const ANSWER_LIMIT_MS = 20_000

interface LastRun {
  readonly lastGoal: string | undefined
  readonly steps: readonly Pick<WorkflowStep, 'toolName'>[]
}

/** Brings what people say about a run to the main window, which alone talks to the cloud about it. */
export class RunFeedback {
  readonly #windows: { readonly mainWindow: MainWindow | null }
  readonly #run: LastRun
  readonly #outcomes = new PendingRequests<Pick<FeedbackOutcome, 'succeeded' | 'feedbackId'>>()

  constructor(windows: { readonly mainWindow: MainWindow | null }, run: LastRun) {
    this.#windows = windows
    this.#run = run
  }

  initializeListeners(): void {
    onIpcEvent('usage-feedback-outcome', (_event, { requestId, ...outcome }) => {
      this.#outcomes.settle(requestId, outcome)
    })
    handleIpcInvoke('usage-rate-run', async (_event, isPositive) => {
      const requestId = createUUID()
      sendToRenderer(this.#windows.mainWindow, 'usage-create-feedback', {
        requestId,
        request: { isPositive },
      })
      return (await this.#wait(requestId)).feedbackId ?? null
    })
    handleIpcInvoke('usage-describe-rating', async (_event, feedbackId, details) => {
      const requestId = createUUID()
      const request = this.#describe(details)
      sendToRenderer(this.#windows.mainWindow, 'usage-describe-feedback', { requestId, feedbackId, request })
      return (await this.#wait(requestId)).succeeded
    })
  }

  #wait(requestId: string) {
    const giveUp = () => ({ succeeded: false })
    return this.#outcomes.wait(requestId, { timeoutMs: ANSWER_LIMIT_MS, giveUp })
  }

  /** What the run was about leaves this computer only when the person wants it to. */
  #describe({ text, includesRun }: FeedbackDetails): WorkflowFeedback {
    const { lastGoal, steps } = this.#run
    return {
      ...(text && { feedbackText: text }),
      ...(includesRun && {
        prompt: lastGoal ?? '',
        toolNames: steps.flatMap(({ toolName }) => toolName ?? []),
      }),
    }
  }
}

import type { AiHistoryService } from '#main/ai-history'
import { createLogger } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import type { AiHistoryMetadata, AiHistorySession } from '#shared/ai-history'
import { createUUID } from '#shared/lib'
import { i18n } from '#shared/localization'
import {
  condenseRecording,
  MOST_RECORDED_STEPS,
  type NarrationSegment,
  type RecordedStep,
  recordedTitle,
} from '#shared/recorder'
import type { WorkflowStep } from '#shared/workflow'
import { withoutSpokenPasswords } from './narration.ts'
import type { RecorderService } from './recorder-service.ts'

const logger = createLogger('[RecorderChannel]:')

interface ChannelParts {
  readonly recorder: RecorderService
  readonly history: Pick<AiHistoryService, 'upsertSession' | 'getCurrentUserId'>
  readonly platform: NodeJS.Platform
  readonly appVersion: string
}

/** Answers the windows that show a recording, and keeps what comes out of it. */
export class RecorderChannel {
  readonly #parts: ChannelParts

  constructor(parts: ChannelParts) {
    this.#parts = parts
  }

  /** Once, before any window asks. */
  initializeListeners(): void {
    const { recorder } = this.#parts
    handleIpcInvoke('recorder-start', (_event, goal) => {
      const {
        recordingId = '',
        startedAtEpochMs = Date.now(),
        inputCaptureActive = false,
      } = recorder.start(goal)
      return { recordingId, startedAtEpochMs, inputCaptureActive }
    })
    handleIpcInvoke('recorder-stop-capture', () => recorder.stopCapture())
    handleIpcInvoke('recorder-stop', (_event, _recordingId, narration, goal) => this.#finish(narration, goal))
    handleIpcInvoke('recorder-cancel', () => recorder.cancel())
    handleIpcInvoke('recorder-status', () => recorder.getStatus())
  }

  async #finish(narration: readonly NarrationSegment[] = [], goal = '') {
    const { recorder, platform, history } = this.#parts
    // Somebody else may have signed in by the time when everything is known.
    const userId = history.getCurrentUserId()
    const recording = await recorder.collectAndStop()
    if (!recording) {
      logger.warn('A recording was to end that nobody had started')
      return null
    }
    const { events } = recording
    const said = withoutSpokenPasswords(narration, events)
    const all = condenseRecording(events, said, { platform, maxSteps: MOST_RECORDED_STEPS + 1 })
    const steps = all.slice(0, MOST_RECORDED_STEPS)
    const isCut = all.length > steps.length
    logger.info(`${events.length} events and ${said.length} spoken sentences are ${steps.length} steps`)
    if (isCut) logger.warn('The recording was longer, and its end is left out')
    const [first] = steps
    if (!first) return null
    const name = goal.trim() || recording.goal || recordedTitle(i18n.t, first) || first.title
    const origin = { requestId: recording.recordingId, userId, ...(isCut && { isCut }) }
    const session = this.#sessionOf(name, steps, origin)
    try {
      await history.upsertSession(session)
    } catch (error) {
      logger.error('The recording could not be kept:', error)
      return null
    }
    return { sessionId: session.id, stepCount: steps.length }
  }

  #sessionOf(
    title: string,
    steps: readonly RecordedStep[],
    origin: Pick<AiHistoryMetadata, 'requestId' | 'userId' | 'isCut'>,
  ): AiHistorySession {
    const { platform, appVersion } = this.#parts
    const now = new Date().toISOString()
    return {
      id: createUUID(),
      title,
      messages: [],
      createdAt: now,
      updatedAt: now,
      source: 'workflow',
      isComplete: true,
      metadata: {
        ...origin,
        schemaVersion: 1,
        source: 'workflow',
        workflowGoal: title,
        // As those of the assistant are, so that the history shows them in the same way.
        workflowSteps: steps.map(
          (step, index): WorkflowStep => ({ ...step, id: createUUID(), index, status: 'success' }),
        ),
        contentItems: [],
        platform,
        appVersion,
      },
    }
  }
}

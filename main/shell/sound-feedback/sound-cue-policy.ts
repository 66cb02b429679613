import type { SoundFeedbackCategory } from '#shared/settings'
import { type SoundCue, soundCueCategories, type VoiceStateReport } from '#shared/sounds'
import { WORKFLOW_PROCESS_REQUEST_ID, WORKFLOW_RUNNING_STATUSES } from '#shared/workflow'
import type { WorkflowRunUpdate } from './sources.ts'
import { voiceCue } from './voice-cue.ts'

interface Run {
  ended: boolean
  /** A question or an approval is open. */
  waiting: boolean
  /** The questions and approvals that sounded already. */
  readonly attention: Set<string>
}

const MAX_RUNS = 64
/** A confirmation right after another sound says nothing new, and many of them in a row are noise. */
const QUIET_AFTER_STATE_MS = 350
const QUIET_AFTER_CONFIRMATION_MS = 750

const isRunning = (status: string): boolean =>
  (WORKFLOW_RUNNING_STATUSES as readonly string[]).includes(status)

const endCue = ({ status, stoppedByUser, terminationReason }: WorkflowRunUpdate): SoundCue | null => {
  if (status === 'completed') return 'workflow-complete'
  if (status === 'failed') return 'action-failed'
  const isWanted = status === 'canceled' || stoppedByUser || terminationReason === 'sleep'
  return isWanted ? 'workflow-canceled' : null
}

const endStatuses: readonly string[] = ['completed', 'failed', 'canceled', 'terminated']

/** Decides which sound, if any, answers what happens. It plays nothing itself. */
export class SoundCuePolicy {
  readonly #emitCue: (cue: SoundCue, category: SoundFeedbackCategory) => void
  readonly #now: () => number
  readonly #runs = new Map<string, Run>()
  #voice: VoiceStateReport | null = null
  #lastStateCueAt = Number.NEGATIVE_INFINITY
  #lastConfirmationAt = Number.NEGATIVE_INFINITY

  /** The clock only measures spans, so it must not jump when the computer's time is set. */
  constructor(
    emit: (cue: SoundCue, category: SoundFeedbackCategory) => void,
    now: () => number = () => performance.now(),
  ) {
    this.#emitCue = emit
    this.#now = now
  }

  updateVoice(state: VoiceStateReport): void {
    if (state.transitioning && state.enabled && !state.paused) return
    const previous = this.#voice
    this.#voice = state
    const sound = previous && voiceCue(previous, state)
    if (sound) this.#emit(...sound)
  }

  /** The next report is a first one again, and silent. */
  resetVoice(): void {
    this.#voice = null
  }

  workflowStatus(update: WorkflowRunUpdate, activeRequestId: string | null): void {
    const { requestId, status } = update
    const run = this.#runs.get(requestId) ?? this.#startRun(update, activeRequestId)
    if (!run || run.ended) return
    if (endStatuses.includes(status)) {
      run.ended = true
      const cue = endCue(update)
      if (cue) this.#emit(cue)
    } else if (run.waiting && isRunning(status)) {
      run.waiting = false
      this.#emit('workflow-resumed')
    }
  }

  /** The key tells the questions and approvals of a run apart: each sounds once. */
  workflowAttention(requestId: string, key: string): void {
    const run = this.#runs.get(requestId)
    if (!run || run.ended || run.attention.has(key)) return
    run.attention.add(key)
    run.waiting = true
    this.#emit('input-needed')
  }

  holdReady(): void {
    this.#emit('mode-dictation', 'pushToTalk')
  }

  textCaptured(): void {
    this.#emit('text-captured')
  }

  actionResult(success: boolean): void {
    if (!success) {
      this.#emit('action-failed')
      return
    }
    const now = this.#now()
    if (now - this.#lastStateCueAt < QUIET_AFTER_STATE_MS) return
    if (now - this.#lastConfirmationAt < QUIET_AFTER_CONFIRMATION_MS) return
    this.#lastConfirmationAt = now
    this.#emitCue('command-complete', soundCueCategories['command-complete'])
  }

  /** Only the active run begins with a sound; one that fails before it began still has to be heard. */
  #startRun({ requestId, status }: WorkflowRunUpdate, activeRequestId: string | null): Run | undefined {
    const failsAtOnce = status === 'failed' && requestId !== WORKFLOW_PROCESS_REQUEST_ID
    const begins = requestId === activeRequestId && (status === 'initializing' || isRunning(status))
    if (!failsAtOnce && !begins) return undefined
    const run: Run = { ended: false, waiting: false, attention: new Set() }
    this.#runs.set(requestId, run)
    const [oldest] = this.#runs.keys()
    if (this.#runs.size > MAX_RUNS && oldest !== undefined) this.#runs.delete(oldest)
    if (begins) this.#emit('workflow-start')
    return run
  }

  #emit(cue: SoundCue, category: SoundFeedbackCategory = soundCueCategories[cue]): void {
    this.#lastStateCueAt = this.#now()
    this.#emitCue(cue, category)
  }
}

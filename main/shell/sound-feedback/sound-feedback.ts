import type { BrowserWindow, WebContents } from 'electron'
import { createLogger } from '#main/node'
import { type MainWindow, onIpcEvent, onPanelEvent, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import { resolveSoundFeedbackPreferences } from '#main/shell/settings'
import { subscribe } from '#shared/events/main'
import type { LocalAppSettings, SoundFeedbackCategory, SoundFeedbackPreferences } from '#shared/settings'
import { type SoundCue, soundPriority } from '#shared/sounds'
import { SoundCuePolicy } from './sound-cue-policy.ts'
import {
  isEventOf,
  type OutputResult,
  type OutputResults,
  type WorkflowReport,
  type WorkflowReports,
} from './sources.ts'

const logger = createLogger('[SoundFeedback]:')

/** Operations that a sound confirms. The pointer's own movement, for one, can be seen. */
const confirmedOperations: readonly (string | undefined)[] = [
  'type-text',
  'paste',
  'press-keys',
  'toggle-keys',
  'click-mouse',
]

interface Windows {
  readonly panelWindow: PanelWindow | null
  readonly mainWindow: MainWindow | null
  readonly panelWindowCloseHandlers: (() => void)[]
}

/** Everybody whom the sounds follow; a subsystem joins by being named here. */
interface SoundSources {
  readonly workflows?: WorkflowReports
  readonly outputs?: OutputResults
}

/**
 * Answers with a sound what happens anywhere in the application. One window plays them all, so that
 * nothing sounds twice.
 */
export class SoundFeedback {
  readonly #windows: Windows
  readonly #policy = new SoundCuePolicy((cue, category) => this.#deliver(cue, category))
  #preferences: SoundFeedbackPreferences
  /** The pages whose player is ready. */
  readonly #ready = new Set<WebContents>()
  readonly #watched = new WeakSet<WebContents>()
  /** Played last, and stays the player while it can. */
  #owner: WebContents | null = null

  constructor(windows: Windows, settings: { getLocalSettings(): LocalAppSettings }) {
    this.#windows = windows
    this.#preferences = resolveSoundFeedbackPreferences(settings.getLocalSettings())
  }

  initializeListeners({ workflows, outputs }: SoundSources = {}): void {
    onIpcEvent('sound-player-ready', ({ sender }) => this.#addPlayer(sender))
    onIpcEvent('sound-player-stopped', ({ sender }) => this.#removePlayer(sender))

    onPanelEvent(this.#windows, 'sound-voice-state', (_event, state) => this.#policy.updateVoice(state))
    onPanelEvent(this.#windows, 'sound-hold-ready', () => this.#policy.holdReady())
    onPanelEvent(this.#windows, 'sound-text-captured', () => this.#policy.textCaptured())
    this.#windows.panelWindowCloseHandlers.push(() => this.#policy.resetVoice())

    workflows?.observe((event) => this.#followRun(event, workflows))
    outputs?.onOperationComplete((result) => this.#confirmOperation(result))
    subscribe('commandOutputResult', ({ success }) => this.#policy.actionResult(success))
  }

  /** Takes over the settings that were just saved. */
  updateSettings(settings: LocalAppSettings): void {
    this.#preferences = resolveSoundFeedbackPreferences(settings)
    for (const window of this.#playerWindows()) {
      sendToRenderer(window, 'sound-preferences', this.#preferences)
      if (!this.#preferences.enabled) sendToRenderer(window, 'sound-stop')
    }
  }

  #followRun(event: WorkflowReport, workflows: WorkflowReports): void {
    if (isEventOf(event, 'workflow-status', 'workflow-error'))
      this.#policy.workflowStatus(event.payload, workflows.getRuntimeInfo().activeRequestId ?? null)
    else if (isEventOf(event, 'workflow-question', 'workflow-tool-approval'))
      this.#policy.workflowAttention(event.runId, `${event.channel}:${event.payload.timestamp}`)
  }

  #confirmOperation({ success, error, messageType }: OutputResult): void {
    // Whoever stops an operation knows that it didn't finish.
    const isAborted = !success && error?.toLowerCase().includes('abort')
    if (!isAborted && confirmedOperations.includes(messageType)) this.#policy.actionResult(success)
  }

  /** In the order in which they are preferred. */
  #playerWindows(): BrowserWindow[] {
    const { panelWindow, mainWindow } = this.#windows
    return [panelWindow, mainWindow].filter(
      (window): window is BrowserWindow => !(window?.isDestroyed() ?? true),
    )
  }

  #addPlayer(page: WebContents): void {
    const window = this.#playerWindows().find(({ webContents }) => webContents === page)
    if (!window) return
    this.#ready.add(page)
    sendToRenderer(window, 'sound-preferences', this.#preferences)
    if (this.#watched.has(page)) return
    this.#watched.add(page)
    // A player that goes away with its page says no goodbye, and its window would swallow every sound.
    const remove = () => this.#removePlayer(page)
    page.on('did-navigate', remove)
    page.on('render-process-gone', remove)
    page.once('destroyed', remove)
  }

  #removePlayer(page: WebContents): void {
    this.#ready.delete(page)
    if (this.#owner === page) this.#owner = null
  }

  #deliver(cue: SoundCue, category: SoundFeedbackCategory): void {
    if (!this.#preferences.enabled || !this.#preferences.events[category]) return
    const players = this.#playerWindows().filter(({ webContents }) => this.#ready.has(webContents))
    const player = players.find(({ webContents }) => webContents === this.#owner) ?? players[0]
    if (!player) return
    this.#owner = player.webContents
    try {
      const event = { cue, category, priority: soundPriority(cue), timestamp: Date.now() }
      sendToRenderer(player, 'sound-cue', event)
    } catch (error) {
      logger.error('Could not deliver sound', error)
    }
  }
}

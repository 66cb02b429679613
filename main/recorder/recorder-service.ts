import type { SystemPreferences } from 'electron'
import type { AccessibilityChannel } from '#main/control/accessibility'
import type { KeyboardAct, OutputDeviceService } from '#main/control/output'
import {
  type GlobalInputHook,
  type GlobalShortcutService,
  type HeldModifiers,
  type MousePress,
  OwnInput,
  type WheelTurn,
} from '#main/control/shortcuts'
import { createLogger } from '#main/node'
import { type AccessibilityApp, type AccessibilityElement, isNorvanta } from '#shared/accessibility'
import { subscribe } from '#shared/events/main'
import { type Clock, createUUID, systemClock, together, wait, withTimeout } from '#shared/lib'
import type { RecorderStatus } from '#shared/recorder'
import { isCommand, meaningsOf, modifiersOf, resolveKey } from './keys.ts'
import { type CollectedRecording, Recording } from './recording.ts'
import { RecordedScreen, toRecordedElement } from './screen.ts'

const OWNER = 'recorder'
const TRACKING_ID = 'workflow-recorder'
const STATUS_INTERVAL_MS = 500
const SUMMARY_DELAY_MS = 700
const DRAIN_MS = 400
/** Fields with a text in them are waited for longer: what nobody can tell about them is left out. */
const FIELDS_LIMIT_MS = 5000
const logger = createLogger('[RecorderService]:')

export interface RecorderParts {
  readonly accessibility: Pick<
    AccessibilityChannel,
    'initializeWorker' | 'startInputTracking' | 'stopInputTracking' | 'request'
  >
  readonly inputHook: Pick<GlobalInputHook, 'acquireGlobalInputHook' | 'releaseGlobalInputHook' | 'onInput'>
  readonly outputs: Pick<OutputDeviceService, 'followActs'>
  readonly shortcuts: Pick<GlobalShortcutService, 'onShortcutTriggered'>
  readonly platform: NodeJS.Platform
  readonly systemPreferences: Pick<SystemPreferences, 'isTrustedAccessibilityClient'>
  /** Whether a window of ours has the keyboard. */
  readonly hasKeyboard: () => boolean
  readonly onStatus: (status: RecorderStatus) => void
  readonly clock?: Clock
}

/** Follows what people do on their computer while they show a task, by hand or by voice. */
export class RecorderService {
  readonly #parts: RecorderParts
  readonly #clock: Clock
  readonly #screen: RecordedScreen
  readonly #ownKeys: OwnInput
  readonly #ownClicks: OwnInput
  #recording: Recording | null = null
  #isRecording = false
  #isCapturing = false
  #stopFollowing: () => void = () => undefined
  #toldAt = Number.NEGATIVE_INFINITY

  constructor(parts: RecorderParts) {
    this.#parts = parts
    this.#clock = parts.clock ?? systemClock
    this.#screen = new RecordedScreen(parts.accessibility, this.#clock)
    this.#ownKeys = new OwnInput(this.#clock)
    this.#ownClicks = new OwnInput(this.#clock)
  }

  isRecording(): boolean {
    return this.#isRecording
  }

  getStatus(): RecorderStatus {
    const recording = this.#recording
    return {
      isRecording: this.#isRecording,
      stepCount: this.#isRecording ? (recording?.countSteps() ?? 0) : 0,
      inputCaptureActive: this.#isCapturing,
      ...(recording && {
        recordingId: recording.id,
        startedAtEpochMs: recording.startedAt,
        lastInputAtEpochMs: recording.lastInputAt,
      }),
    }
  }

  /** While a recording runs, it only answers how that is. */
  start(goal?: string): RecorderStatus {
    if (this.#isRecording) return this.getStatus()
    const { accessibility, platform } = this.#parts
    this.#recording = new Recording({
      id: createUUID(),
      goal: goal?.trim() || undefined,
      screen: this.#screen,
      platform,
    })
    this.#isRecording = true
    logger.info(`A recording starts on ${platform}`)
    accessibility.initializeWorker()
    accessibility.startInputTracking(TRACKING_ID)
    this.#stopFollowing = this.#follow(this.#recording)
    this.#isCapturing = this.#captureInput()
    logger.info(
      this.#isCapturing ? 'Keys and clicks are heard' : 'The system lets nobody hear keys and clicks',
    )
    this.#tellStatus(true)
    return this.getStatus()
  }

  /** Ends what is captured and keeps it. */
  stopCapture(): void {
    const recording = this.#recording
    if (!this.#isRecording || !recording) return
    recording.endedAt = Date.now()
    this.#isRecording = false
    this.#isCapturing = false
    this.#stopFollowing()
    this.#parts.inputHook.releaseGlobalInputHook(OWNER)
    this.#parts.accessibility.stopInputTracking(TRACKING_ID)
    logger.info(`Capturing has ended with ${recording.events.length} events`)
    this.#tellStatus(true)
  }

  /** Gives what was recorded and forgets it; null when there is nothing. */
  async collectAndStop(): Promise<CollectedRecording | null> {
    this.stopCapture()
    const recording = this.#recording
    if (!recording) return null
    // Whoever asks meanwhile gets nothing, and a new recording may start.
    this.#recording = null
    this.#tellStatus(true)
    await withTimeout(recording.settled(), DRAIN_MS).catch(() => undefined)
    await withTimeout(recording.fieldsSettled(), FIELDS_LIMIT_MS).catch(() => undefined)
    const collected = recording.collect()
    const seconds = Math.round((collected.endedAtEpochMs - collected.startedAtEpochMs) / 1000)
    logger.info(`Collected ${collected.events.length} events of ${seconds} s`)
    return collected
  }

  cancel(): void {
    const recording = this.#recording
    if (!recording) return
    this.stopCapture()
    this.#recording = null
    logger.info(`A recording with ${recording.events.length} events is dropped`)
    this.#tellStatus(true)
  }

  #captureInput(): boolean {
    const { platform, systemPreferences, inputHook } = this.#parts
    // Without a prompt: the panel says what to do.
    if (platform === 'darwin' && !systemPreferences.isTrustedAccessibilityClient(false)) {
      logger.warn('Accessibility isn’t allowed yet')
      return false
    }
    return inputHook.acquireGlobalInputHook(OWNER)
  }

  #follow(recording: Recording): () => void {
    const { inputHook, outputs, shortcuts } = this.#parts
    return together(
      inputHook.onInput({
        keyDown: (code, modifiers) => this.#hearKey(recording, code, modifiers),
        keyUp: () => undefined,
        mouseDown: (press) => this.#hearClick(recording, press),
        wheel: (turn) => this.#hearWheel(recording, turn),
      }),
      outputs.followActs({
        personActs: (act, done) => this.#followAct(recording, act, done),
        assistantActs: (done) => {
          this.#ownKeys.during(done)
          this.#ownClicks.during(done)
        },
      }),
      // These keys are for Norvanta, and no part of the task.
      shortcuts.onShortcutTriggered(() => {
        recording.dropShortcut()
        this.#ownKeys.during(Promise.resolve())
      }),
      subscribe('accessibilityAppChange', ({ currentApp }) => this.#changeApp(recording, currentApp)),
      subscribe('accessibilityViewChange', ({ element }) => this.#changeView(recording, element)),
      subscribe('accessibilityFocusChange', ({ focusedElement }) =>
        this.#changeFocus(recording, focusedElement),
      ),
      subscribe('accessibilityPersonPress', ({ element }) => this.#followPress(recording, element)),
    )
  }

  #hearKey(recording: Recording, code: number, held: HeldModifiers): void {
    if (this.#ownKeys.isHeard || this.#parts.hasKeyboard()) return
    const modifiers = modifiersOf(held)
    const meaning = resolveKey(code, held.shiftKey && !isCommand(modifiers))
    if (!meaning) return
    recording.addKey({ ...meaning, ...(modifiers.length > 0 && { modifiers }) })
    this.#tellStatus()
  }

  #hearClick(recording: Recording, { x, y, button }: MousePress): void {
    if (this.#ownClicks.isHeard) return
    const name = button === 2 ? 'right' : button === 3 ? 'middle' : 'left'
    recording.addClick({ x, y, button: name }, () => this.#screen.elementAt({ x, y }))
    this.#tellStatus()
  }

  #hearWheel(recording: Recording, { direction, rotation }: WheelTurn): void {
    if (this.#ownClicks.isHeard || this.#parts.hasKeyboard()) return
    const isForward = rotation > 0
    const vertical = isForward ? 'down' : 'up'
    recording.addScroll(direction === 4 ? (isForward ? 'right' : 'left') : vertical)
    this.#tellStatus()
  }

  /** What Norvanta types for the person is one text, however it gets there. */
  #followAct(recording: Recording, act: KeyboardAct, done: Promise<boolean>): void {
    this.#ownKeys.during(done)
    if (act.type === 'text') {
      if (isNorvanta(act.field?.appName)) return
      recording.addText(act.text, toRecordedElement(act.field), done)
    } else for (const key of meaningsOf(act.keys)) recording.addKey(key)
    this.#tellStatus()
  }

  #followPress(recording: Recording, element: AccessibilityElement): void {
    if (isNorvanta(element.appName)) return
    // Some programs only understand a real click, which comes back as well.
    this.#ownClicks.during(Promise.resolve())
    recording.addPress(element)
    this.#tellStatus()
  }

  #changeApp(recording: Recording, app: AccessibilityApp | null): void {
    if (isNorvanta(app?.appName)) return
    recording.addChange('app-change', toRecordedElement(app), () => this.#summarize())
    this.#tellStatus()
  }

  #changeView(recording: Recording, app: AccessibilityApp): void {
    if (isNorvanta(app.appName)) return
    recording.addChange('view-change', toRecordedElement(app), () => this.#summarize())
    this.#tellStatus()
  }

  #changeFocus(recording: Recording, focused: AccessibilityElement): void {
    if (isNorvanta(focused.appName)) return
    recording.addFocus(toRecordedElement(focused))
    this.#tellStatus()
  }

  /** Once the window shows what is in it. */
  async #summarize(): Promise<string | undefined> {
    await wait(this.#clock, SUMMARY_DELAY_MS)
    return this.#isRecording ? this.#screen.summarize() : undefined
  }

  #tellStatus(isForced = false): void {
    const now = this.#clock.now()
    if (!isForced && now - this.#toldAt < STATUS_INTERVAL_MS) return
    this.#toldAt = now
    this.#parts.onStatus(this.getStatus())
  }
}

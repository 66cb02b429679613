import type { BrowserWindow, WebContents } from 'electron'
import {
  CAN_TYPE_TIMEOUT_MS,
  hasTargetChanged,
  requestAccessibilityMethod,
} from '#main/control/accessibility'
import type { PreservedClipboard } from '#main/control/clipboard'
import type { GamepadService } from '#main/control/gamepad'
import type { KeyboardResult } from '#main/keyboardWorker'
import { sendToRenderer } from '#main/shell/ipc'
import type { AccessibilityElement } from '#shared/accessibility'
import { VirtualControllerBase } from '#shared/command-engine'
import { canonicalKey } from '#shared/devices/key-names'
import { publish, subscribe } from '#shared/events'
import { type Clock, createUUID, PendingRequests, systemClock } from '#shared/lib'
import type { LocalePreferences } from '#shared/localization'
import type { CaptureMode, MouseButton, Outputs } from '#shared/outputs'
import { InputOrder } from './input-order.ts'
import type { Operation, OutputTransport } from './transport.ts'

const ANSWER_TIMEOUT_MS = 10_000
const FOCUS_TIMEOUT_MS = 2000
/** Keys that press whatever has the focus. */
const pressingKeys: readonly string[] = ['enter', 'numpad_enter', 'space']
/** What follows a text that fast belongs to it. */
const SAME_BREATH_MS = 500
/** How long a program may take to move the focus after a tab. */
const FOCUS_CHANGE_MS = 100

type WithoutId<Request> = Request extends unknown ? Omit<Request, 'operationId'> : never

interface OutputServices {
  readonly localeService: { getLocalePreferences(): Pick<LocalePreferences, 'defaultVoiceLocale'> }
  readonly transport: OutputTransport
  readonly platform: NodeJS.Platform
  /** A worker process has none of these: there nobody sees, hears or holds anything but keys. */
  readonly windowManagementService?: OutputWindows
  readonly globalCustomControlsService?: Pick<Outputs, 'sendCustomCommandEvent'>
  readonly gamepadService?: GamepadService
  readonly clipboard?: Pick<PreservedClipboard, 'pastePreservingClipboard'>
  /** Whether it can be told now if the focus takes text. */
  readonly isFocusKnown?: () => boolean
  /** Shared with whoever else acts in the person's program. */
  readonly order?: InputOrder
  readonly clock?: Clock
}

interface OutputWindows {
  readonly mainWindow: BrowserWindow | null
  readonly panelWindow: BrowserWindow | null
  readonly commandWindow: BrowserWindow | null
  readonly panelWindowCloseHandlers: (() => void)[]
}

interface FocusedText {
  readonly text: string
  readonly capture: CaptureMode | undefined
  /** Aborts when everything that is being typed is to end. */
  readonly signal: AbortSignal
  readonly isCancelled?: () => boolean
  readonly type: (element: AccessibilityElement) => Promise<boolean>
}

const isGamepadButton = (key: string): boolean => key.startsWith('gamepad')
const keyboardKeys = (keys: readonly string[]): string[] => keys.filter((key) => !isGamepadButton(key))

const normalized = (text: string): string =>
  text
    .trim()
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, '')

/**
 * The command engine of the main process, and everybody's way to keys, pointer, text and gamepad. What it is
 * asked for it passes on to the keyboard worker, and tells by the answer whether it was done.
 */
export class OutputDeviceService extends VirtualControllerBase {
  readonly #services: OutputServices
  readonly #pendingOperations: PendingRequests<boolean>
  readonly #order: InputOrder
  readonly #clock: Clock
  readonly #completionListeners = new Set<(result: KeyboardResult) => void>()
  #voiceDictationControls: ReadonlySet<string> = new Set()
  /** Replaced when everything that is being typed is ended. */
  #typing = new AbortController()
  /** Set while an action begins that types only where the focus is now. */
  #staysInWindow = false
  /** When a text last found no place. */
  #keptAt = Number.NEGATIVE_INFINITY

  constructor(services: OutputServices) {
    super(services.clock && { clock: services.clock })
    this.#services = services
    this.#pendingOperations = new PendingRequests(services.clock)
    this.#clock = services.clock ?? systemClock
    this.#order = services.order ?? new InputOrder(services.clock)
    services.transport.onResult((result) => this.#handleResult(result))
    services.windowManagementService?.panelWindowCloseHandlers.push(() => this.stopAllOutputs())
  }

  /** Told of every result, also when nobody waits for it; returns the function that ends it. */
  onOperationComplete(listener: (result: KeyboardResult) => void): () => void {
    this.#completionListeners.add(listener)
    return () => this.#completionListeners.delete(listener)
  }

  pressKeys(keys: readonly string[], holdTimeMs: number, isLatch: boolean): void {
    void this.#order.run(async () => {
      if (this.#wouldSendNothing(keys)) return false
      this.#gamepadPress(keys, holdTimeMs, isLatch)
      return this.#send({ type: 'press-keys', keys: keyboardKeys(keys), holdTimeMs, isLatch })
    })
  }
  pressKeysAsync(keys: readonly string[], holdTimeMs: number, isLatch: boolean): Promise<boolean> {
    return this.#order.run(async () =>
      this.#wouldSendNothing(keys) ? false : this.#pressAtOnce(keys, holdTimeMs, isLatch),
    )
  }
  releaseKeys(keys: readonly string[]): void {
    void this.#order.runFreely(async () => {
      this.#services.gamepadService?.releaseGamepadButtons(keys.filter(isGamepadButton))
      return this.#send({ type: 'release-keys', keys: keyboardKeys(keys) })
    })
  }
  releaseKeysAsync(keys: readonly string[]): Promise<boolean> {
    return this.#order.runFreely(() => {
      this.#services.gamepadService?.releaseGamepadButtons(keys.filter(isGamepadButton))
      return this.#sendAndWait({ type: 'release-keys', keys: keyboardKeys(keys) })
    })
  }
  toggleKeys(keys: readonly string[]): void {
    void this.#order.run(async () => {
      this.#services.gamepadService?.toggleGamepadButtons(keys.filter(isGamepadButton))
      return this.#send({ type: 'toggle-keys', keys: keyboardKeys(keys) })
    })
  }
  toggleKeysAsync(keys: readonly string[]): Promise<boolean> {
    return this.#order.run(() => {
      this.#services.gamepadService?.toggleGamepadButtons(keys.filter(isGamepadButton))
      return this.#sendAndWait({ type: 'toggle-keys', keys: keyboardKeys(keys) })
    })
  }

  moveMouse(x: number, y: number, z?: number): void {
    void this.#order.runFreely(async () =>
      this.#send({ type: 'move-mouse', x, y, ...(z !== undefined && { z }) }),
    )
  }
  moveMouseAsync(x: number, y: number, z = 0): Promise<boolean> {
    return this.#order.runFreely(() => this.#sendAndWait({ type: 'move-mouse', x, y, z }))
  }
  moveMouseProportionally(movementType: string, x: number, y: number, z?: number): void {
    this.#send({ type: 'move-mouse-proportionally', movementType, x, y, ...(z !== undefined && { z }) })
  }
  moveMouseProportionallyAsync(movementType: string, x: number, y: number, z = 0): Promise<boolean> {
    return this.#sendAndWait({ type: 'move-mouse-proportionally', movementType, x, y, z })
  }
  clickMouse(button: MouseButton): void {
    void this.#order.run(async () => this.#send({ type: 'click-mouse', button }))
  }
  moveJoystick(leftX: number, leftY: number, rightX: number, rightY: number): void {
    this.#services.gamepadService?.moveJoystick(leftX, leftY, rightX, rightY)
  }
  async moveJoystickAsync(leftX: number, leftY: number, rightX: number, rightY: number): Promise<boolean> {
    return this.#services.gamepadService?.moveJoystickAsync(leftX, leftY, rightX, rightY) ?? false
  }

  type(text: string, applyDictationCorrections: boolean): void {
    void this.typeAsync(text, applyDictationCorrections, 'newEntry')
  }
  /**
   * It takes as long as it takes, and ends with the worker at the latest. With a capture mode the text is typed
   * only where it can be, and kept otherwise: on a button each of its blanks would be a press.
   */
  async typeAsync(text: string, applyDictationCorrections: boolean, capture?: CaptureMode): Promise<boolean> {
    if (capture)
      return this.#services.isFocusKnown?.()
        ? this.typeText(text, applyDictationCorrections, capture)
        : this.#typeBlindly(text, () => this.typeAsync(text, applyDictationCorrections), capture)
    const bound = this.#staysInWindow && { staysInWindow: true }
    const locale = this.#voiceLocale
    return this.#sendAndWait({ type: 'type-text', text, applyDictationCorrections, locale, ...bound }, null)
  }
  abortTyping(): void {
    this.#typing.abort()
    this.#typing = new AbortController()
    this.#send({ type: 'abort-typing' })
  }

  /** A window that asks has ended its own macros, and may run others since: it isn't told again. */
  stopAllOutputs(exceptMacroRun?: string, askedBy?: WebContents): void {
    const { windowManagementService: windows, gamepadService } = this.#services
    this.#order.drop()
    this.endMacros(exceptMacroRun)
    for (const window of [windows?.panelWindow, windows?.mainWindow])
      if (!askedBy || window?.webContents !== askedBy)
        sendToRenderer(window, 'output-end-macros', exceptMacroRun ?? null)
    this.abortTyping()
    this.#send({ type: 'release-all' })
    gamepadService?.stopAllOutputs()
  }

  copyToClipboardAsync(content: string): Promise<boolean> {
    return this.#sendAndWait({ type: 'copy', content })
  }
  clearClipboardAsync(): Promise<boolean> {
    return this.#sendAndWait({ type: 'clear-clipboard' })
  }
  async pasteFromClipboardAsync(text: string): Promise<boolean> {
    const { clipboard, platform } = this.#services
    const modifier = platform === 'darwin' ? 'cmd' : 'ctrl'
    // This is how a text is typed, so it can't wait for that text to end.
    const paste = () => this.#pressAtOnce([modifier, 'v'], 0, false)
    return clipboard?.pastePreservingClipboard(text, paste) ?? false
  }
  focusAppWindowAsync(appName: string): Promise<boolean> {
    return this.#sendAndWait({ type: 'focus-app-window', appName }, FOCUS_TIMEOUT_MS)
  }

  /**
   * Types only where the focus takes text, and stops when the person goes elsewhere. What isn't typed whole is
   * kept in the panel, unless somebody wanted it to end; true when the text is in either place.
   */
  typeIfFocused(
    text: string,
    type: () => Promise<boolean>,
    isCancelled?: () => boolean,
    capture?: CaptureMode,
  ): Promise<boolean> {
    const { signal } = this.#typing
    return this.#order.runText(async () => {
      const outcome = await this.#typeWhereTaken({ text, capture, signal, isCancelled, type })
      return outcome !== 'ended'
    })
  }

  /**
   * The same for a text that is known. A tab in it may lead to the next field of a form, but also to a button,
   * on which the next blank would be a press. Where it leads nowhere it is a sign like others.
   */
  typeText(text: string, applyDictationCorrections: boolean, capture?: CaptureMode): Promise<boolean> {
    const { signal } = this.#typing
    return this.#order.runText(async () => {
      let rest = text
      let field: AccessibilityElement | null = null
      do {
        let piece = rest
        const former: AccessibilityElement | null = field
        const type = (element: AccessibilityElement) => {
          if (!former || hasTargetChanged(former, element)) [piece = ''] = rest.split('\t', 1)
          field = element
          return this.typeAsync(piece, applyDictationCorrections)
        }
        const outcome = await this.#typeWhereTaken({ text: rest, capture, signal, type })
        if (outcome !== 'typed') return outcome === 'kept'
        if (piece === rest) return true
        await this.#pressAtOnce(['tab'], 0, false)
        await new Promise<void>((resolve) => this.#clock.after(FOCUS_CHANGE_MS, resolve))
        rest = rest.slice(piece.length + 1)
      } while (rest)
      return true
    })
  }

  async #typeWhereTaken({
    text,
    capture = 'addToPrevious',
    signal,
    isCancelled = () => false,
    type,
  }: FocusedText): Promise<'typed' | 'kept' | 'ended'> {
    if (signal.aborted) return 'ended'
    let isKept = false
    const keep = () => {
      if (!isKept) this.#keepText(text, capture)
      isKept = true
      return 'kept' as const
    }
    const trackId = createUUID()
    const stopListening = subscribe('accessibilityAnchorChange', (left) => {
      if (left.trackId !== trackId) return
      this.#send({ type: 'abort-typing' })
      // The whole text: its end may have arrived elsewhere.
      keep()
    })
    try {
      const element = await requestAccessibilityMethod('canType', {
        args: { norvantaFocus: 'respect', trackId },
        timeoutMs: CAN_TYPE_TIMEOUT_MS,
      })
      if (isCancelled() || signal.aborted) return 'ended'
      if (!element) return keep()
      sendToRenderer(this.#services.windowManagementService?.panelWindow, 'typing-target-recovered')
      const isTyped = await this.#typeInWindow(() => type(element))
      if (isKept) return 'kept'
      if (isTyped) return 'typed'
      return signal.aborted ? 'ended' : keep()
    } finally {
      stopListening()
      publish('stopAnchorTracking', { trackId })
    }
  }

  /** While nobody can tell what has the focus. */
  #typeBlindly(text: string, type: () => Promise<boolean>, capture: CaptureMode): Promise<boolean> {
    const { signal } = this.#typing
    return this.#order.runText(async () => {
      if (signal.aborted) return false
      if (await type()) return true
      if (!signal.aborted) this.#keepText(text, capture)
      return !signal.aborted
    })
  }

  /**
   * "Yes, thanks" and Enter is one thing. Where the text found no place, the Enter would press a button that
   * has nothing to do with it.
   */
  #wouldSendNothing(keys: readonly string[]): boolean {
    const isSameBreath = this.#clock.now() - this.#keptAt < SAME_BREATH_MS
    return isSameBreath && keys.some((key) => pressingKeys.includes(canonicalKey(key)))
  }

  #keepText(text: string, capture: CaptureMode): void {
    this.#keptAt = this.#clock.now()
    sendToRenderer(this.#services.windowManagementService?.panelWindow, 'typing-captured', { text, capture })
  }

  /** What the action types at once ends with the window, before anybody can tell that the focus has gone. */
  #typeInWindow(type: () => Promise<boolean>): Promise<boolean> {
    this.#staysInWindow = true
    try {
      return type()
    } finally {
      this.#staysInWindow = false
    }
  }

  /** Phrases that steer dictation are no text: somebody else acts on them. */
  async typeDictation(text: string, applyDictationCorrections: boolean): Promise<boolean> {
    return (
      this.#voiceDictationControls.has(normalized(text)) || this.typeAsync(text, applyDictationCorrections)
    )
  }
  updateVoiceDictationControls(phrases: Iterable<string>): void {
    this.#voiceDictationControls = new Set([...phrases].map(normalized))
  }

  sendCommandEvent(command: string, output: string): void {
    sendToRenderer(this.#services.windowManagementService?.commandWindow, 'command-event', {
      command,
      output,
    })
  }
  sendCustomCommandEvent(...event: Parameters<Outputs['sendCustomCommandEvent']>): void {
    this.#services.globalCustomControlsService?.sendCustomCommandEvent(...event)
  }
  speak(text: string): void {
    sendToRenderer(this.#services.windowManagementService?.mainWindow, 'output-speak', text)
  }

  get #voiceLocale(): string {
    return this.#services.localeService.getLocalePreferences().defaultVoiceLocale
  }

  #pressAtOnce(keys: readonly string[], holdTimeMs: number, isLatch: boolean): Promise<boolean> {
    this.#gamepadPress(keys, holdTimeMs, isLatch)
    const limit = ANSWER_TIMEOUT_MS + holdTimeMs
    return this.#sendAndWait({ type: 'press-keys', keys: keyboardKeys(keys), holdTimeMs, isLatch }, limit)
  }

  #gamepadPress(keys: readonly string[], holdTimeMs: number, isLatch: boolean): void {
    this.#services.gamepadService?.pressGamepadButtons(keys.filter(isGamepadButton), holdTimeMs, isLatch)
  }

  #send(request: WithoutId<Operation>): boolean {
    return this.#services.transport.postMessage({ ...request, operationId: createUUID() })
  }

  /** False when it isn't taken, or not answered in time; null is no limit. */
  async #sendAndWait(
    request: WithoutId<Operation>,
    timeoutMs: number | null = ANSWER_TIMEOUT_MS,
  ): Promise<boolean> {
    const operationId = createUUID()
    const answer = this.#pendingOperations.wait(operationId, {
      ...(timeoutMs !== null && { timeoutMs }),
      giveUp: () => false,
    })
    if (!this.#services.transport.postMessage({ ...request, operationId }))
      this.#pendingOperations.settle(operationId, false)
    return answer
  }

  #handleResult(result: KeyboardResult): void {
    for (const listener of this.#completionListeners) listener(result)
    if (result.operationId !== undefined) this.#pendingOperations.settle(result.operationId, result.success)
  }
}

import type { IpcMainEvent } from 'electron'
import { handleIpcInvoke, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import type { MediaTranscriber } from '#main/speech/media'
import type { AudioInputsAnswer, AudioInputsRequest, PanelSpeechState, SpeechMode } from '#shared/automation'
import { subscribe } from '#shared/events/main'
import { createUUID, PendingRequests } from '#shared/lib'
import type { WhisperStatus } from '#shared/speech'
import { AutomateHttpError } from '../server/index.ts'
import type { AutomateSpeechHub } from './automate-speech-hub.ts'

const START_LIMIT_MS = 5000
const STOP_LIMIT_MS = 2000
const ANSWER_LIMIT_MS = 5000

/** A panel that hasn't told yet. Whoever has only their voice must be able to call it back. */
const silentPanel: PanelSpeechState = {
  isOn: true,
  listening: false,
  dictationMode: false,
  paused: true,
  whisperEnabled: false,
  selectedInputDeviceId: null,
}

export interface SpeechParts {
  readonly windows: Pick<WindowManagementService, 'panelWindow' | 'panelWindowCloseHandlers'>
  readonly transcriber: Pick<MediaTranscriber, 'transcribeSamples'>
  readonly whisperStatus: () => WhisperStatus
  readonly voiceLocale: () => string | null
  /** The microphone that the settings name. */
  readonly chosenInput: () => string | null
}

export interface SpeechWish {
  readonly mode: 'commands' | 'dictation'
  /** With "suppress" nothing that is said is typed, or acts. */
  readonly actions: 'normal' | 'suppress'
}

/** Has the panel listen for other programs. */
export class AutomateSpeechController {
  readonly #hub: AutomateSpeechHub
  readonly #parts: SpeechParts
  readonly #answers = new PendingRequests<AudioInputsAnswer | AutomateHttpError>()
  #mode: SpeechMode = { isFollowed: false, captureOnly: false }
  /** How the panel was before it listened because a program wants it; null when that isn't why. */
  #found: PanelSpeechState | null = null
  /** How the panel listens, as it told last. */
  #panel: PanelSpeechState | null = null

  constructor(hub: AutomateSpeechHub, parts: SpeechParts) {
    this.#hub = hub
    this.#parts = parts
  }

  initializeListeners(): void {
    const { windows } = this.#parts
    const fromPanel =
      <Payload>(take: (payload: Payload) => void) =>
      ({ sender }: IpcMainEvent, payload: Payload): void => {
        if (sender === windows.panelWindow?.webContents) take(payload)
      }
    handleIpcInvoke('automation-speech-mode', () => this.#mode)
    onIpcEvent(
      'automation-speech-heard',
      fromPanel((heard) => this.#hub.recordSpeech(heard)),
    )
    onIpcEvent(
      'automation-speech-state',
      fromPanel((state) => this.#followPanel(state)),
    )
    onIpcEvent(
      'automation-speech-taken-back',
      fromPanel<void>(() => {
        this.#found = null
        this.#changeMode({ captureOnly: false })
      }),
    )
    onIpcEvent(
      'automation-audio-inputs-listed',
      fromPanel((answer) => void this.#answers.settle(answer.requestId, answer)),
    )
    subscribe('commandRan', ({ command, output }) => this.#hub.recordCommand(command, output))
    windows.panelWindowCloseHandlers.push(() => {
      this.#panel = null
      this.#found = null
      this.#answers.settleAll(new AutomateHttpError(409, 'The Norvanta panel closed before it answered'))
      this.#hub.updateState({ listening: false, dictationMode: false, paused: false })
    })
  }

  /** The panel tells what it hears only as long as other programs may ask. */
  follow(isFollowed: boolean): void {
    if (!isFollowed) this.release()
    this.#changeMode({ isFollowed, captureOnly: false })
  }

  getStatus() {
    const { windows, whisperStatus, voiceLocale, chosenInput } = this.#parts
    const panelOpen = windows.panelWindow?.isDestroyed() === false
    const { listening, dictationMode, paused } = this.#hub.state
    return {
      listening: panelOpen && listening,
      dictationMode,
      paused,
      captureOnly: this.#mode.captureOnly,
      panelOpen,
      whisper: { enabled: this.#panel?.whisperEnabled ?? false, status: whisperStatus() },
      voiceLocale: voiceLocale(),
      selectedInputDeviceId: this.#panel ? this.#panel.selectedInputDeviceId : chosenInput(),
    }
  }

  async start({ mode, actions }: SpeechWish) {
    const panel = this.#requirePanel()
    const isDictation = mode === 'dictation'
    this.#found ??= this.#panel ?? silentPanel
    this.#changeMode({ captureOnly: actions === 'suppress' })
    sendToRenderer(panel, 'norvanta-resume-voice-controls')
    // Also when it stands so already: whoever dictated before a pause gives commands after it.
    sendToRenderer(panel, isDictation ? 'norvanta-start-dictation' : 'norvanta-stop-dictation')
    await this.#hub.waitForState(
      ({ listening, dictationMode }) => listening && dictationMode === isDictation,
      START_LIMIT_MS,
    )
    return this.getStatus()
  }

  /** Leaves the panel as it was before a program that has gone, unless the person has taken their voice back. */
  release(): void {
    const found = this.#found
    if (found?.listening !== true) {
      if (found) this.#quieten()
      return
    }
    this.#found = null
    this.#changeMode({ captureOnly: false })
    // Whoever has ended it themselves meanwhile isn't listened to again.
    if (this.#panel?.listening && this.#panel.dictationMode !== found.dictationMode)
      sendToRenderer(
        this.#parts.windows.panelWindow,
        found.dictationMode ? 'norvanta-start-dictation' : 'norvanta-stop-dictation',
      )
  }

  async stop() {
    this.#quieten()
    if (this.#parts.windows.panelWindow?.isDestroyed() === false)
      await this.#hub.waitForState(({ listening }) => !listening, STOP_LIMIT_MS)
    return this.getStatus()
  }

  async listAudioInputs() {
    return (await this.#askPanel({})).devices
  }

  async selectAudioInput(deviceId: string | null) {
    const { selectedDeviceId, devices, error } = await this.#askPanel({ deviceId })
    if (error) throw new AutomateHttpError(404, `No microphone with deviceId "${deviceId}" is connected`)
    return { deviceId: selectedDeviceId, device: devices.find(({ selected }) => selected) ?? null }
  }

  transcribe(...sound: Parameters<MediaTranscriber['transcribeSamples']>) {
    return this.#parts.transcriber.transcribeSamples(...sound)
  }

  #quieten(): void {
    const wasOff = this.#found?.isOn === false
    this.#found = null
    this.#changeMode({ captureOnly: false })
    const { panelWindow: panel } = this.#parts.windows
    if (this.#panel?.dictationMode !== false) sendToRenderer(panel, 'norvanta-stop-dictation')
    sendToRenderer(panel, wasOff ? 'automation-speech-off' : 'norvanta-pause-voice-controls')
  }

  #followPanel(state: PanelSpeechState): void {
    this.#panel = state
    const { listening, dictationMode, paused } = state
    this.#hub.updateState({ listening, dictationMode, paused, captureOnly: this.#mode.captureOnly })
  }

  #changeMode(change: Partial<SpeechMode>): void {
    this.#mode = { ...this.#mode, ...change }
    sendToRenderer(this.#parts.windows.panelWindow, 'automation-speech-mode-changed', this.#mode)
    this.#hub.updateState({ captureOnly: this.#mode.captureOnly })
  }

  #requirePanel() {
    const { panelWindow } = this.#parts.windows
    if (panelWindow?.isDestroyed() === false) return panelWindow
    throw new AutomateHttpError(409, 'Open the Norvanta panel to use speech recognition')
  }

  async #askPanel(wish: Omit<AudioInputsRequest, 'requestId'>): Promise<AudioInputsAnswer> {
    const panel = this.#requirePanel()
    const requestId = createUUID()
    const answer = this.#answers.wait(requestId, {
      timeoutMs: ANSWER_LIMIT_MS,
      giveUp: () => new AutomateHttpError(504, 'The Norvanta panel did not answer in time', 'timeout'),
    })
    sendToRenderer(panel, 'automation-audio-inputs', { requestId, ...wish })
    const settled = await answer
    if (settled instanceof AutomateHttpError) throw settled
    return settled
  }
}

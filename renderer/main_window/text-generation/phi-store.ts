import { create } from 'zustand'
import { sendFromRenderer } from '#renderer/messaging'
import { type DownloadView, noDownload } from '#renderer/models'
import type { ChatMessage, ChunkProgress, TextTaskType } from '#shared/text-tasks'

/** Facts of a task for the statistics; never its text. */
export interface TextGenEventDetails {
  readonly locale: string
  readonly featureName: string
  readonly inputType: 'voice' | 'panel' | 'highlighted' | 'paste'
  readonly useHighlightedText?: boolean
}

interface PhiValues {
  /** A task was started and has not ended. */
  isRunning: boolean
  /** The model writes. */
  generatingText: boolean
  /** The model is being fetched. */
  isLoadingPhiModel: boolean
  /** The model is being made ready. */
  preparingPhiModel: boolean
  downloadInfo: DownloadView
  /** The person is to be asked whether the model may be fetched. */
  showDownloadPrompt: boolean
  /** How far a long text is. */
  chunkProgress: ChunkProgress | null
  /** Why the last task or download failed, in the person's language. */
  error: string | null
  lastGeneratedText: string
  /** The beginning of the last text stands in the person's program, and only the rest is kept. */
  isRest: boolean
  /** The running task's text isn't typed. */
  skipTyping: boolean
  /** The last text was kept instead of typed, and waits to be copied. */
  hasSkippedTyping: boolean
  /** Texts are only kept: the person chose so. */
  typeInBackground: boolean
  textGenEventDetails: TextGenEventDetails | undefined
  /** The last request, which people may want again after a failure. */
  lastRequest: Parameters<PhiState['handlePhiGenerate']> | null
}

export interface PhiState extends PhiValues {
  handlePhiGenerate(
    messages: readonly ChatMessage[],
    eventDetails: TextGenEventDetails,
    taskType?: TextTaskType,
    taskContext?: string,
    isNothingSelected?: boolean,
  ): void
  /** Asks for the last text once more. */
  retry(): void
  /** Ends the task, and the model's work with it. */
  handleStop(): void
  cancelModelDownload(): void
  /** Nothing runs any more; with a text it says why. */
  terminateRenderStates(error?: string): void
  setSkipTyping(isOn: boolean): void
  setHasSkippedTyping(hasSkippedTyping: boolean): void
  setTypeInBackground(typeInBackground: boolean): void
  setShowDownloadPrompt(showDownloadPrompt: boolean): void
  /** Notes that somebody asks for a text. The signal aborts when they stop that, or ask for another one. */
  beginRequest(): AbortSignal
  /** There was nothing to write about. A text that was asked for before goes on. */
  giveUpRequest(): void
}

const atRest = {
  isRunning: false,
  generatingText: false,
  isLoadingPhiModel: false,
  preparingPhiModel: false,
  downloadInfo: noDownload,
  chunkProgress: null,
  error: null,
  lastGeneratedText: '',
  isRest: false,
  skipTyping: false,
  hasSkippedTyping: false,
} satisfies Partial<PhiValues>

/** Not every end of a text is one of the request: the text before may end while the next one gets ready. */
let request = new AbortController()

/** The text that the model on this computer writes at the moment. Every window has a store of its own. */
export const usePhiStore = create<PhiState>()((set, get) => ({
  ...atRest,
  showDownloadPrompt: false,
  typeInBackground: false,
  textGenEventDetails: undefined,
  lastRequest: null,

  handlePhiGenerate(...lastRequest) {
    const [messages, textGenEventDetails, taskType = 'generate', taskContext, isNothingSelected] = lastRequest
    const { typeInBackground: noTypeOutput } = get()
    set({
      isRunning: true,
      error: null,
      lastGeneratedText: '',
      skipTyping: false,
      hasSkippedTyping: false,
      textGenEventDetails,
      lastRequest,
    })
    const request = { messages, taskType, noTypeOutput, taskContext }
    sendFromRenderer('text-tasks-generate', { ...request, ...(isNothingSelected && { isNothingSelected }) })
  },
  retry() {
    const { lastRequest, handlePhiGenerate } = get()
    if (lastRequest) handlePhiGenerate(...lastRequest)
  },
  handleStop() {
    request.abort()
    sendFromRenderer('text-tasks-terminate')
    get().terminateRenderStates()
  },
  cancelModelDownload() {
    request.abort()
    sendFromRenderer('models-cancel-download')
    get().terminateRenderStates()
  },
  terminateRenderStates: (error) => set({ ...atRest, error: error ?? null }),
  setSkipTyping: (skipTyping) => set(skipTyping ? { skipTyping, hasSkippedTyping: true } : { skipTyping }),
  setHasSkippedTyping: (hasSkippedTyping) => set({ hasSkippedTyping }),
  setTypeInBackground: (typeInBackground) => set({ typeInBackground }),
  setShowDownloadPrompt: (showDownloadPrompt) => set({ showDownloadPrompt }),
  beginRequest() {
    request.abort()
    request = new AbortController()
    set({ isRunning: true })
    return request.signal
  },
  giveUpRequest: () => set(({ generatingText }) => ({ isRunning: generatingText })),
}))

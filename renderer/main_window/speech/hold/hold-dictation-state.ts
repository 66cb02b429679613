import type { HoldDictationProgress } from '#shared/speech'

/** From the moment in which the keys are held long enough until the panel has told what became of the text. */
export type HoldDictationPhase = 'idle' | 'listening' | HoldDictationProgress['phase']

export interface HoldDictationValues {
  holdDictationPhase: HoldDictationPhase
  /** The microphone that is open meanwhile. */
  holdDictationAudio: { readonly audioContext: AudioContext; readonly mediaStream: MediaStream } | null
  /** What became of the last text, for a moment. */
  voiceResultText: string
}

type HoldState = Pick<HoldDictationValues, 'holdDictationPhase'>

export const selectHoldDictationVisible = (state: HoldState): boolean => state.holdDictationPhase !== 'idle'

export const selectHoldDictationListening = (state: HoldState): boolean =>
  state.holdDictationPhase === 'listening'

/** What is done with the words that were said; null while there are none. */
export const selectHoldDictationFinishingPhase = ({ holdDictationPhase: phase }: HoldState) =>
  phase === 'transcribing' || phase === 'rewriting' || phase === 'typing' ? phase : null

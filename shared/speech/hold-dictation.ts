/** Whether holding keys dictates, and why not. */
export interface HoldDictationStatus {
  readonly active: boolean
  readonly reason?: 'disabled' | 'permission' | 'unavailable'
}

/** What the panel knows about how a dictation may be worked on. */
export interface DictationCapabilities {
  /** Whisper may write it down; otherwise the panel does. */
  readonly whisper: boolean
  /** The language model on this computer may rewrite it. */
  readonly aiRewrite: boolean
  readonly userPreferences?: string
  readonly userName?: string
}

/**
 * What the panel sends of a held dictation: sound once Whisper is ready to write it down, and until then, or
 * without Whisper, the text that the panel's own recogniser hears. Only the main process knows.
 */
export type HoldDictationForm = 'audio' | 'text'

export interface HoldDictationStart {
  readonly sessionId: string
  readonly form: HoldDictationForm
}

/** A piece of a held dictation: sound, or the text that the panel made of it. */
export interface HoldDictationSegment {
  /** Mono samples at 16 kHz. */
  readonly audio?: Float32Array
  readonly text?: string
  readonly isFinal: boolean
  /** The microphone in a line, for the log; with the final piece. */
  readonly diagnostics?: string
}

/** How the text of a held dictation came about. */
export interface HoldDictationTimings {
  readonly speechSeconds: number
  readonly words: number
  /** From the release of the keys to the text. */
  readonly transcribeMs: number
  readonly rewriteMs: number
  /** From the release of the keys to the first letter typed. */
  readonly latencyMs: number
  readonly rewritten: boolean
  readonly rewriteSkipped?: string
}

/** What happens after the keys were let go. Whatever becomes of it, "done" comes last. */
export interface HoldDictationProgress {
  readonly sessionId: string
  readonly phase: 'transcribing' | 'rewriting' | 'typing' | 'done'
  /** Both with "done" alone; the text is empty when nothing was said. */
  readonly text?: string
  readonly timings?: HoldDictationTimings
  /** With "done": something that was said couldn't be written down, and the person has to know. */
  readonly isIncomplete?: boolean
}

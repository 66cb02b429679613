/** What was on the screen at the place of an event. Only fields that say something are there. */
export interface RecordedElement {
  name?: string
  controlType?: string
  appName?: string
  domain?: string
  automationId?: string
  runtimeId?: string
  section?: string
  heading?: string
}

interface AnyEvent {
  /** When it happened, in milliseconds since 1970. */
  epochMs: number
  element?: RecordedElement
}

export interface RecordedClick extends AnyEvent {
  type: 'click'
  /** Missing when it was pressed by its name. */
  x?: number
  y?: number
  button: 'left' | 'right' | 'middle'
}

export interface RecordedKey extends AnyEvent {
  type: 'key'
  /** The typed character; keys with a name, and what went into a password field, have none. */
  char?: string
  keyName?: string
  modifiers?: ('Meta' | 'Control' | 'Alt' | 'Shift')[]
  redacted?: true
}

export interface RecordedScroll extends AnyEvent {
  type: 'scroll'
  scrollDirection: 'up' | 'down' | 'left' | 'right'
}

/** Something else came to the front, or got the keyboard. */
export interface RecordedChange extends AnyEvent {
  type: 'app-change' | 'view-change' | 'focus-change'
  /** The titles of the sections that were on the screen then. */
  screen?: string
}

/** A text that reached a program at once: what was dictated or pasted. */
export interface RecordedText extends AnyEvent {
  type: 'text'
  text?: string
  redacted?: true
}

export type RecordedEvent = RecordedClick | RecordedKey | RecordedScroll | RecordedChange | RecordedText

export const recordedActions = [
  'open_app',
  'open_url',
  'navigate',
  'search',
  'click',
  'type',
  'shortcut',
  'press',
  'scroll',
] as const

/** One action of the person, made from the events that belong to it. */
export interface RecordedStep {
  /** In English, for the model and for other devices. People read `recordedTitle`. */
  title: string
  toolName: (typeof recordedActions)[number]
  toolArgs: Record<string, string | number>
  /** When it began, in milliseconds since 1970. */
  timestamp: number
  /** What the person said about it. */
  thinking?: string
}

/** Something that the person said while recording, with its time in milliseconds since 1970. */
export interface NarrationSegment {
  readonly startEpochMs: number
  readonly endEpochMs: number
  readonly text: string
}

/** More steps than these aren't kept of a recording: no skill could hold them. */
export const MOST_RECORDED_STEPS = 200

export interface RecorderStatus {
  readonly isRecording: boolean
  readonly recordingId?: string
  readonly startedAtEpochMs?: number
  readonly stepCount?: number
  /** False when the system doesn't let Norvanta see keys and clicks. */
  readonly inputCaptureActive?: boolean
  readonly lastInputAtEpochMs?: number
}

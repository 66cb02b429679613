import type { IconName } from '#shared/theme'

export type TourWindow = 'main' | 'panel'

/** What a step has the window do before it is shown. Each window knows those that it can bring about. */
export type RequiredState =
  | 'camera:running'
  | 'microphone:open'
  | 'microphone:commands'
  | 'dictation:ready'
  | 'controls:open'
  | 'create:open'
  | 'automate:open'
  | 'modeSelector:generate'
  | 'modeSelector:summarize'
  | 'modeSelector:rewrite'
  | 'modeSelector:translate'
  | 'contextSelector:clipboard'
  | 'contextSelector:highlighted'
  | 'panel-settings:open'
  | 'dashboard'
  | 'extensions:open'
  | 'camera:settings'
  | 'device:settings'
  | 'genAI:settings'
  | 'history:open'

/** A step that is told in a dialog, and not beside what it is about. */
export interface StepDialog {
  readonly title: string
  readonly primaryLabel: string
  readonly body?: 'usecaseSlider'
  readonly decorator?: { readonly icon: IconName; readonly size: number }
}

/** One step of a tour. Its texts are translation keys. */
export interface TourStep {
  /** "#" and the id of an element, the whole page, or a program of others that somebody is asked to go to. */
  readonly target: `#${string}` | 'body' | 'other-app'
  readonly targetWindow: TourWindow
  readonly title: string
  readonly content: string
  /** The page isn't dimmed, since somebody is to work with it. */
  readonly hideOverlay?: true
  /** What a command has to contain that moves the tour on; "any" stands for all of them. */
  readonly voiceCommand?: string
  readonly hotkeyCommand?: string
  readonly cameraCommand?: string
  readonly requiredState?: readonly RequiredState[]
  readonly dialog?: StepDialog
}

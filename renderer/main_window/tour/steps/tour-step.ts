import type { IconName } from '#shared/theme'

export type TourWindow = 'main' | 'panel'

/** What a window does before it shows a step. Each window knows those that it can bring about. */
export type RequiredState =
  | 'dictation:ready'
  | 'controls:open'
  | 'create:open'
  | 'automate:open'
  | `modeSelector:${'summarize' | 'rewrite' | 'translate' | 'automate'}`
  | 'extensions:open'
  | 'features:open'
  | 'camera:allowed'
  | 'camera:settings'

/** What somebody is asked to do; the tour goes on by itself once it is done. */
export type Awaited =
  'microphone' | 'camera' | 'dictation' | 'dictated-text' | 'end-of-dictation' | 'other-program'

/** With what people steer their computer without their hands. */
export type Sense = 'microphone' | 'camera'

/** A step that is told in a dialog, and not beside what it is about. */
interface StepDialog {
  /** What stands below the words. */
  readonly body?: 'usecaseSlider'
  readonly decorator?: { readonly icon: IconName; readonly size: number }
}

/** One step of a tour. Its texts are translation keys. */
export interface TourStep {
  /** "#" and the id of an element, or the whole page. */
  readonly target: `#${string}` | 'body'
  readonly targetWindow: TourWindow
  readonly title: string
  readonly content: string
  /** The page isn't dimmed, since people work with it, or with another program. */
  readonly hideOverlay?: boolean
  /** The built-in control that moves the tour on when it is called. Without one, any command does. */
  readonly voiceCommand?: string
  readonly requiredState?: RequiredState
  readonly awaits?: Awaited
  /** Without it nobody can do what the step is about. */
  readonly needs?: Sense
  readonly dialog?: StepDialog
}

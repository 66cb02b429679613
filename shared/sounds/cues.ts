import type { SoundFeedbackCategory } from '#shared/settings'

/** Every sound of the application, with the kind under which the settings switch it off. */
export const soundCueCategories = {
  'voice-on': 'voiceOn',
  'voice-off': 'voiceOff',
  'voice-paused': 'voicePaused',
  'mode-command': 'voiceModes',
  'mode-dictation': 'voiceModes',
  'text-captured': 'textCaptured',
  'command-complete': 'actionCompleted',
  'workflow-start': 'workflowStarted',
  'workflow-resumed': 'workflowResumed',
  'workflow-complete': 'workflowCompleted',
  'workflow-canceled': 'workflowStopped',
  'input-needed': 'inputNeeded',
  'action-failed': 'errors',
} as const satisfies Record<string, SoundFeedbackCategory>

export type SoundCue = keyof typeof soundCueCategories

/** 3 is urgent: somebody waits for the person, or something went wrong. */
export type SoundPriority = 1 | 2 | 3

export const soundPriority = (cue: SoundCue): SoundPriority => {
  if (cue === 'input-needed' || cue === 'action-failed') return 3
  return cue === 'command-complete' ? 1 : 2
}

/** A cue on its way to the window that plays it. */
export interface SoundCueEvent {
  readonly cue: SoundCue
  /** Not always the cue's own kind: resuming plays a mode's cue, for one. */
  readonly category: SoundFeedbackCategory
  readonly priority: SoundPriority
  /** When it was decided, in milliseconds since 1970; a late cue would mislead. */
  readonly timestamp: number
}

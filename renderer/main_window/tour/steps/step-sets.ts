import { command, info, type StepOptions, spotlight } from './builders.ts'
import type { TourStep } from './tour-step.ts'

/** People work with what such a step points at. */
const quiet = { hideOverlay: true } as const

export const microphoneIntro = (): TourStep =>
  spotlight('#voice-toggle-button', 'common:microphone.title', 'tour:microphone.rowDescription', {
    ...quiet,
    requiredState: 'microphone:open',
  })

export const dictationActivateInfo = (): TourStep =>
  spotlight('#dictation-button', 'tour:dictation.activate.title', 'tour:dictation.activate.description', {
    ...quiet,
    requiredState: 'dictation:ready',
  })

export const dictationWarmup = ({ welcomeAsDialog = false } = {}): TourStep[] => {
  const welcome = ['tour:dictation.welcome.title', 'tour:dictation.welcome.description'] as const
  return [
    welcomeAsDialog ? info(...welcome) : spotlight('body', ...welcome, quiet),
    spotlight(
      '#voice-toggle-button',
      'tour:dictation.microphone.title',
      'tour:dictation.microphone.description',
      { ...quiet, requiredState: 'microphone:open' },
    ),
    dictationActivateInfo(),
  ]
}

export const dictationStopInfo = (): TourStep =>
  spotlight('#microphone-panel-controls', 'tour:dictation.stop.title', 'tour:dictation.stop.description')

export const pauseResumeStop = (): TourStep[] => [
  spotlight(
    '#microphone-panel-controls',
    'tour:dictation.pauseResume.title',
    'tour:dictation.pauseResume.description',
  ),
  dictationStopInfo(),
]

export const tryOpen = (title: string): TourStep =>
  command('#voice-toggle-button', 'open', title, 'tour:tryOpen.description')

const tabs = { control: 'controls:open', create: 'create:open', automate: 'automate:open' } as const

export const workspaceTabIntro = (tab: keyof typeof tabs, options: StepOptions = {}): TourStep =>
  spotlight('#panel-tabs', `common:workspace.${tab}.title`, `common:workspace.${tab}.description`, {
    requiredState: tabs[tab],
    ...options,
  })

export const profileSwitchIntro = (): TourStep =>
  spotlight('#profile-selector', 'tour:profile.switch.title', 'tour:profile.switch.description', {
    ...quiet,
    requiredState: 'controls:open',
  })

export const voiceMouseInfo = (): TourStep => info('tour:voiceMouse.title', 'tour:voiceMouse.description')

export const stopListeningInfo = (): TourStep =>
  spotlight('#voice-toggle-button', 'tour:stopListening.title', 'tour:stopListening.description', quiet)

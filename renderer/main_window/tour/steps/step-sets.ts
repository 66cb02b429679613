import { PANEL_COMPOSER_INPUT_ID, PANEL_PROFILE_SELECTOR_ID, PANEL_SUBMIT_ID } from '#renderer/navigation'
import { RemoteDeviceControlIds } from '#shared/commands'
import { command, info, spotlight } from './builders.ts'
import type { RequiredState, TourStep } from './tour-step.ts'

/** A title and a description that stand together in the texts. */
const words = (section: string) => [`tour:${section}.title`, `tour:${section}.description`] as const

export const microphoneIntro = (): TourStep =>
  spotlight('#voice-toggle-button', 'common:microphone.title', 'tour:microphone.rowDescription', {
    hideOverlay: true,
    awaits: 'microphone',
    needs: 'microphone',
  })

/** From a silent panel to words that are typed. The person chooses first where they are to go. */
export const dictationWarmup = (): TourStep[] => [
  spotlight('#voice-toggle-button', ...words('dictation.microphone'), {
    hideOverlay: true,
    awaits: 'microphone',
    needs: 'microphone',
  }),
  spotlight('body', ...words('dictation.focus'), { hideOverlay: true, awaits: 'other-program' }),
  spotlight('#dictation-button', ...words('dictation.activate'), {
    hideOverlay: true,
    requiredState: 'dictation:ready',
    awaits: 'dictation',
    needs: 'microphone',
  }),
  spotlight('#dictation-button', ...words('dictation.speaking'), {
    hideOverlay: true,
    requiredState: 'dictation:ready',
    awaits: 'dictated-text',
    needs: 'microphone',
  }),
  spotlight('#dictation-button', ...words('dictation.stop'), {
    hideOverlay: true,
    requiredState: 'dictation:ready',
    awaits: 'end-of-dictation',
    needs: 'microphone',
  }),
]

export const pauseResume = (): TourStep =>
  spotlight('#microphone-panel-controls', ...words('dictation.pauseResume'), {
    requiredState: 'dictation:ready',
    needs: 'microphone',
  })

export const tryOpen = (title: string): TourStep => ({
  ...command(
    '#voice-toggle-button',
    RemoteDeviceControlIds.NorvantaOpenApp,
    title,
    'tour:tryOpen.description',
  ),
  needs: 'microphone',
})

const tabs = { control: 'controls:open', create: 'create:open', automate: 'automate:open' } as const

export const workspaceTabIntro = (tab: keyof typeof tabs): TourStep =>
  spotlight('#panel-tabs', `common:workspace.${tab}.title`, `common:workspace.${tab}.description`, {
    requiredState: tabs[tab],
  })

export const profileSwitchIntro = (): TourStep =>
  spotlight(`#${PANEL_PROFILE_SELECTOR_ID}`, ...words('profile.switch'), { requiredState: 'controls:open' })

export const voiceMouseInfo = (): TourStep => info(...words('voiceMouse'))

export const stopListeningInfo = (): TourStep =>
  spotlight('#voice-toggle-button', ...words('stopListening'), {
    hideOverlay: true,
    needs: 'microphone',
  })

/** Has a text written, changed or a task done, from the choice of the mode to the button that sends it. */
export const composerIntro = (requiredState: RequiredState & `modeSelector:${string}`): TourStep[] => [
  spotlight('#mode-selector', ...words('modeSelector'), { requiredState }),
  spotlight('#context-selector', ...words('contextSelector'), { requiredState }),
  spotlight(`#${PANEL_COMPOSER_INPUT_ID}`, ...words('panelInput'), { requiredState, hideOverlay: true }),
  spotlight(`#${PANEL_SUBMIT_ID}`, ...words('submit'), { requiredState, hideOverlay: true }),
]

/** Asks for the program that a text is to be written into, or changed in. */
export const focusProgram = (task: 'generate' | 'rewrite'): TourStep =>
  spotlight('body', ...words(`smartTasks.${task}.focusApp`), { hideOverlay: true, awaits: 'other-program' })

import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import type { RequiredState } from '#renderer/tour'
import { EnableCameraControls } from '#shared/features'
import { useDesktopPanelStore } from '../store/index.ts'

const panel = () => useDesktopPanelStore.getState()

/** How the panel gets into the state that a step needs. What already is as it should be stays untouched. */
const effects: Readonly<Partial<Record<RequiredState, () => void>>> = {
  'dictation:ready': () => panel().startVoice(),
  'controls:open': () => panel().setActiveTab('control'),
  'create:open': () => panel().setActiveTab('create'),
  'automate:open': () => panel().setActiveTab('automate'),
  'camera:allowed': () => {
    const { isFeatureFlagEnabled } = useCurrentUserStore.getState()
    if (!isFeatureFlagEnabled(EnableCameraControls)) sendFromRenderer('panel-enable-camera-controls')
  },
  'modeSelector:summarize': () => panel().setPanelMode('summarize'),
  'modeSelector:rewrite': () => panel().setPanelMode('rewrite'),
  'modeSelector:translate': () => panel().setPanelMode('translate'),
  'modeSelector:automate': () => panel().setPanelMode('automate'),
}

/** Opens the panel, and puts it into the state that a step needs. */
export const applyStepEffects = (requiredState: RequiredState | undefined): void => {
  panel().updateIsOpen(true)
  if (requiredState) effects[requiredState]?.()
}

import { useDesktopPanelStore } from '../store/index.ts'
import { useVoiceCommandsLifecycle } from './use-voice-commands-lifecycle.ts'

const RunningVoice = () => {
  useVoiceCommandsLifecycle()
  return null
}

/** Listens while voice is switched on. */
export const VoiceLifecycleHost = () =>
  useDesktopPanelStore((state) => state.isVoiceRunning) && <RunningVoice />

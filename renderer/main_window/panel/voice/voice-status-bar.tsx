import { useDesktopPanelStore } from '../store/index.ts'
import { VoiceDictationBar } from './voice-dictation-bar.tsx'

/** There while voice is switched on: nobody is listened to without seeing it. */
export const VoiceStatusBar = () =>
  useDesktopPanelStore((state) => state.isVoiceRunning) && <VoiceDictationBar />

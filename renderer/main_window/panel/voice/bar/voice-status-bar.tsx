import { selectHoldDictationVisible, useVoiceCommandsStore } from '#renderer/speech'
import { useDesktopPanelStore } from '../../store/index.ts'
import { HoldDictationBar } from '../hold/hold-dictation-bar.tsx'
import { AutoListenOffer } from './auto-listen-offer.tsx'
import { VoiceDictationBar } from './voice-dictation-bar.tsx'
import { VoiceModelNotice } from './voice-model-notice.tsx'

/** There while a microphone is open: nobody is listened to without seeing it. */
export const VoiceStatusBar = () => {
  const isRunning = useDesktopPanelStore((state) => state.isVoiceRunning)
  if (useVoiceCommandsStore(selectHoldDictationVisible)) return <HoldDictationBar />
  return (
    isRunning && (
      <>
        <VoiceDictationBar />
        <VoiceModelNotice />
        <AutoListenOffer />
      </>
    )
  )
}

import { styled } from 'styled-components'
import { selectHoldDictationVisible, useVoiceCommandsStore } from '#renderer/speech'
import { useDesktopPanelStore } from '../../store/index.ts'
import { HoldDictationBar } from '../hold/hold-dictation-bar.tsx'
import { AutoListenOffer } from './auto-listen-offer.tsx'
import { VoiceDictationBar } from './voice-dictation-bar.tsx'
import { VoiceModelNotice } from './voice-model-notice.tsx'

const Rows = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

/** There while a microphone is open: nobody is listened to without seeing it. */
export const VoiceStatusBar = () => {
  const isRunning = useDesktopPanelStore((state) => state.isVoiceRunning)
  if (useVoiceCommandsStore(selectHoldDictationVisible)) return <HoldDictationBar />
  return (
    isRunning && (
      <Rows id="voice-status">
        <VoiceDictationBar />
        <VoiceModelNotice />
        <AutoListenOffer />
      </Rows>
    )
  )
}

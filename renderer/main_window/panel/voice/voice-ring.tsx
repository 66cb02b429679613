import { useTheme } from 'styled-components'
import { useReducedMotion } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { RadialWaveform } from '#renderer/design-system/motion'
import { useAudioBands, useVoiceCommandsStore } from '#renderer/speech'
import { useCommandFlash } from './use-flash.ts'

const BANDS = 20

/** Shows in little room that the microphone is open, and what it hears. */
export const VoiceRing = () => {
  const { color, panelButtonScaleSize: scale } = useTheme()
  const { audioContext, mediaStream, isPaused, isDictationMode } = useVoiceCommandsStore()
  const levels = useAudioBands(audioContext, mediaStream, BANDS)
  const isFlashing = useCommandFlash()
  const stroke = color[isDictationMode || isFlashing ? 'waveDictation' : 'waveVoice']
  if (useReducedMotion()) return <Icon name={isPaused ? 'pause' : 'microphone'} size={1.5} color={stroke} />
  return (
    <RadialWaveform
      levels={levels}
      size={scale * 2.5}
      maxBarLen={scale * 0.6}
      stroke={stroke}
      strokeWidth={2}
      centerIcon={isPaused && <Icon name="pause" size={1} weight="fill" color={stroke} />}
    />
  )
}

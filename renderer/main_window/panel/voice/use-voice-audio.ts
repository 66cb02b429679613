import { useVoiceCommandsStore } from '#renderer/speech'

interface VoiceAudio {
  readonly audioContext: AudioContext | null
  readonly mediaStream: MediaStream | null
}
const none: VoiceAudio = { audioContext: null, mediaStream: null }

/** The microphone that is heard, for whoever shows how loud it is. */
export const useVoiceAudio = (): VoiceAudio => {
  const audioContext = useVoiceCommandsStore((state) => state.audioContext)
  const mediaStream = useVoiceCommandsStore((state) => state.mediaStream)
  const held = useVoiceCommandsStore((state) => state.holdDictationAudio)
  return audioContext && mediaStream ? { audioContext, mediaStream } : (held ?? none)
}

import type { useVoiceCommandsStore } from '#renderer/speech'

type Voice = Pick<
  ReturnType<typeof useVoiceCommandsStore.getState>,
  'checkAudioPermissions' | 'errors' | 'isModelMissing'
>

/** The key of the text that says why nobody is heard although voice is switched on; null while nothing is wrong. */
export const voiceTrouble = ({ checkAudioPermissions, errors, isModelMissing }: Voice) => {
  if (checkAudioPermissions === 'denied') return 'common:microphone.permission.no'
  if (errors.length === 0) return null
  return `common:microphone.controls.status.${isModelMissing ? 'noModel' : 'failed'}` as const
}

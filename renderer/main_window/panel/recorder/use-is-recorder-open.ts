import { useIsRecording } from '#renderer/extensions/teaching'
import { useDesktopPanelStore } from '../store/index.ts'
import { useRecordingSessionStore } from './recording-session-store.ts'

/** Whether the recorder stands in the place of the conversation. Nobody loses sight of a recording that goes on. */
export const useIsRecorderOpen = (): boolean => {
  const isWanted = useDesktopPanelStore((state) => state.isRecordMode)
  const isCreating = useRecordingSessionStore(({ phase }) => phase === 'processing')
  return [useIsRecording(), isWanted, isCreating].includes(true)
}

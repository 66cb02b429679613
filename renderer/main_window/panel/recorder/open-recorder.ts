import { flushSync } from 'react-dom'
import { useDesktopPanelStore } from '../store/index.ts'

export const RECORDER_ID = 'panel-recorder'

/** Brings up the recorder, with the keyboard on it. */
export const openRecorder = ({ withCoach = false } = {}): void => {
  const { launchComposer, requestRecordCoach, setRecordMode } = useDesktopPanelStore.getState()
  flushSync(() => {
    launchComposer({ mode: 'automate' })
    setRecordMode(true)
    if (withCoach) requestRecordCoach()
  })
  document.getElementById(RECORDER_ID)?.focus()
}

import { sendFromRenderer } from '#renderer/messaging'
import { useDesktopPanelStore } from '../store/index.ts'

/** Folds the panel up. Whoever had the keyboard in it goes on in the window where they were before. */
export const collapsePanel = (): void => {
  useDesktopPanelStore.getState().updateIsOpen(false)
  sendFromRenderer('panel-leave')
}

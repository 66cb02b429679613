import { sendFromRenderer } from '#renderer/messaging'
import { PANEL_COMPOSER_INPUT_ID } from '#renderer/navigation'
import { useDesktopPanelStore } from '../store/index.ts'

export const focusField = (): void => document.getElementById(PANEL_COMPOSER_INPUT_ID)?.focus()

/** Folds the panel up. Whoever had the keyboard in it goes on in the window where they were before. */
export const collapsePanel = (): void => {
  useDesktopPanelStore.getState().updateIsOpen(false)
  sendFromRenderer('panel-leave')
}

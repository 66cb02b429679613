import { sendFromRenderer } from '#renderer/messaging'
import { PANEL_COMPOSER_INPUT_ID } from '#renderer/navigation'
import { useDesktopPanelStore } from '../store/index.ts'

const findField = () => document.querySelector<HTMLTextAreaElement>(`#${PANEL_COMPOSER_INPUT_ID}`)
export const focusField = (): void => findField()?.focus()
/** Selects all that stands in the field. */
export const selectField = (): void => findField()?.select()
/** What is written next goes on where the field's text ends. */
export const goToEnd = (): void => {
  const field = findField()
  field?.setSelectionRange(field.value.length, field.value.length)
}

/** Folds the panel up. Whoever had the keyboard in it goes on in the window where they were before. */
export const collapsePanel = (): void => {
  useDesktopPanelStore.getState().updateIsOpen(false)
  sendFromRenderer('panel-leave')
}

import { useEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { i18n } from '#shared/localization'

/** Types the newest kept text once more. Wherever that ends, the text is typed or kept. */
const pasteNewest = async () => {
  const { backgroundTypedEntries, removeBackgroundTypedEntry, addBackgroundTypedEntry } =
    useAccessibilityStore.getState()
  const { showError, showWarning } = useAlertsStore.getState()
  const newest = backgroundTypedEntries.at(-1)
  if (!newest) return showWarning(i18n.t('common:backgroundCapture.nothingToPaste'))

  const { id, text } = newest
  removeBackgroundTypedEntry(id)
  const isDone = await invokeFromRenderer('output-perform', {
    type: 'type-if-focused',
    text,
    appliesDictationCorrections: false,
    capture: 'newEntry',
  }).catch(() => false)
  if (!isDone) {
    addBackgroundTypedEntry(text)
    return showError(i18n.t('common:backgroundCapture.pasteFailed'))
  }
  // It came back: there was no place for it either.
  if (useAccessibilityStore.getState().backgroundTypedEntries.at(-1)?.text === text)
    showWarning(i18n.t('common:backgroundCapture.pasteNotPermitted'))
}

/** Carries out the control that pastes what was kept last. */
export const useBackgroundPaste = (): void =>
  useEffect(() => onRendererEvent('norvanta-paste-background-entry', () => void pasteNewest()), [])

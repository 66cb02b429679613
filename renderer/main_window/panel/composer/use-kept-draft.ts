import { useEffect } from 'react'
import { keepBeyondPage, requestTo, sendFromRenderer } from '#renderer/messaging'
import { useDesktopPanelStore } from '../store/index.ts'

/** A text that was sent is done, though it still stands in the field. */
const unsentText = () => {
  const { composerText, sentText } = useDesktopPanelStore.getState()
  return composerText === sentText ? '' : composerText
}

const keepDraft = () =>
  keepBeyondPage({
    recall: requestTo('panel-kept-draft'),
    restore: (text) => {
      const { composerText, setComposerText } = useDesktopPanelStore.getState()
      if (!composerText) setComposerText(text)
    },
    read: unsentText,
    follow: (changed) => useDesktopPanelStore.subscribe(changed),
    keep: (text) => sendFromRenderer('panel-draft-kept', text),
  })

/** Brings back what somebody was writing when the panel's page was lost. */
export const useKeptDraft = (): void => useEffect(keepDraft, [])

import { isEqual } from 'es-toolkit'
import { useEffect } from 'react'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { together } from '#shared/lib'
import type { CapturedText, KeptText } from '#shared/outputs'
import { useAccessibilityStore } from './accessibility-store.ts'

const keep = ({ text, capture }: CapturedText) => {
  const { addBackgroundTypedEntry, appendBackgroundTypedText } = useAccessibilityStore.getState()
  if (capture === 'newEntry') addBackgroundTypedEntry(text)
  else appendBackgroundTypedText(text)
  sendFromRenderer('sound-text-captured')
}

/** The main process holds them, too: this page may be lost at any moment. */
const keepBeyondPage = () => {
  let isOver = false
  let stop = () => {}
  const begin = async () => {
    let told = await invokeFromRenderer('panel-kept-texts')
    if (isOver) return
    useAccessibilityStore.getState().restoreBackgroundTypedEntries(told)
    const tell = ({ backgroundTypedEntries }: { backgroundTypedEntries: readonly KeptText[] }) => {
      if (isEqual(backgroundTypedEntries, told)) return
      told = backgroundTypedEntries
      sendFromRenderer('panel-texts-kept', told)
    }
    stop = useAccessibilityStore.subscribe(tell)
    // Some may have come meanwhile.
    tell(useAccessibilityStore.getState())
  }
  begin().catch((error: unknown) => console.error('Kept texts could not be brought back:', error))
  return () => {
    isOver = true
    stop()
  }
}

const followTyping = () => {
  return together(
    keepBeyondPage(),
    onRendererEvent('typing-captured', keep),
    onRendererEvent('typing-target-recovered', () =>
      useAccessibilityStore.getState().closeBackgroundTypingEpisode(),
    ),
  )
}

/** Keeps the texts that found no place to be typed: no word that somebody dictated may get lost. */
export const useCapturedTexts = (): void => useEffect(followTyping, [])

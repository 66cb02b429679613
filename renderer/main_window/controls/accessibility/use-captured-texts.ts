import { useEffect } from 'react'
import { keepBeyondPage, onRendererEvent, requestTo, sendFromRenderer } from '#renderer/messaging'
import { together } from '#shared/lib'
import type { CapturedText } from '#shared/outputs'
import { useAccessibilityStore } from './accessibility-store.ts'

const keep = ({ text, capture }: CapturedText) => {
  const { addBackgroundTypedEntry, appendBackgroundTypedText } = useAccessibilityStore.getState()
  if (capture === 'newEntry') addBackgroundTypedEntry(text)
  else appendBackgroundTypedText(text)
  sendFromRenderer('sound-text-captured')
}

const keepTexts = () =>
  keepBeyondPage({
    recall: requestTo('panel-kept-texts'),
    restore: (texts) => useAccessibilityStore.getState().restoreBackgroundTypedEntries(texts),
    read: () => useAccessibilityStore.getState().backgroundTypedEntries,
    follow: (changed) => useAccessibilityStore.subscribe(changed),
    keep: (texts) => sendFromRenderer('panel-texts-kept', texts),
  })

const followTyping = () => {
  return together(
    keepTexts(),
    onRendererEvent('typing-captured', keep),
    onRendererEvent('typing-target-recovered', () =>
      useAccessibilityStore.getState().closeBackgroundTypingEpisode(),
    ),
  )
}

/** Keeps the texts that found no place to be typed: no word that somebody dictated may get lost. */
export const useCapturedTexts = (): void => useEffect(followTyping, [])

import { useEffect } from 'react'
import { create } from 'zustand'
import { onUnknownText } from '#renderer/controls/commands'
import { sendFromRenderer } from '#renderer/messaging'
import { useDesktopPanelStore } from '../store/index.ts'

/** Why a text came back: nothing knows it, or the panel could not give the keyboard away. */
type Reason = 'unknown' | 'focus'

/** What the composer says about the text that stands in it; gone with the next change. */
export const useReturnedText = create<{ reason: Reason | null }>()(() => ({ reason: null }))

/** Puts a text back where it was written, before whatever was written since. */
export const returnText = (text: string, reason: Reason): void => {
  const { composerText, setComposerText } = useDesktopPanelStore.getState()
  setComposerText([text, composerText].filter(Boolean).join('\n'))
  useReturnedText.setState({ reason })
  // Whoever wrote it will want to change it.
  sendFromRenderer('panel-focus')
}

const followUnknownTexts = () => onUnknownText((text) => returnText(text, 'unknown'))

/** Nothing that was written gets lost, also when the panel was folded up since. */
export const useReturnedTexts = (): void => useEffect(followUnknownTexts, [])

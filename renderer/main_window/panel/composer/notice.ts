import { flushSync } from 'react-dom'
import { create } from 'zustand'
import { sendFromRenderer } from '#renderer/messaging'
import { selectField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** Commands are short. A longer text is worth more than the keys that it takes to select it. */
const LONGEST_PHRASE = 60

/** What the composer says about the last text that left it; gone with the next change. */
export const useComposerNotice = create<{ notice: string | null }>()(() => ({ notice: null }))

export const showNotice = (notice: string | null): void => useComposerNotice.setState({ notice })

/**
 * Puts a text back where it was written, before whatever was written since, and says why. A phrase is
 * selected: the next one takes its place, and the arrow keys keep it to be changed.
 */
export const returnText = (text: string, reason: string): void => {
  const { composerText, setComposerText } = useDesktopPanelStore.getState()
  flushSync(() => setComposerText([text, composerText].filter(Boolean).join('\n')))
  if (!composerText && text.length <= LONGEST_PHRASE) selectField()
  showNotice(reason)
  // Whoever wrote it will want to change it.
  sendFromRenderer('panel-focus')
}

import { flushSync } from 'react-dom'
import { create } from 'zustand'
import { sendFromRenderer } from '#renderer/messaging'
import { selectField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** Commands are short. A longer text is worth more than the keys that it takes to select it. */
const LONGEST_PHRASE = 60

interface ComposerNotice {
  notice: string | null
  /** Set while the field holds just a phrase that came back. */
  isPhraseBack: boolean
}

/** What the composer says about the last text that left it; gone with the next change. */
export const useComposerNotice = create<ComposerNotice>()(() => ({ notice: null, isPhraseBack: false }))

export const showNotice = (notice: string | null, isPhraseBack = false): void =>
  useComposerNotice.setState({ notice, isPhraseBack })

/** Takes a notice back that holds no longer, unless another stands there by now. */
export const withdrawNotice = (notice: string): void =>
  useComposerNotice.setState((state) => (state.notice === notice ? { notice: null } : state))

/** Lets the next phrase take the place of one that came back. The arrow keys keep it to be changed. */
export const selectPhraseBack = (): void => {
  if (useComposerNotice.getState().isPhraseBack) selectField()
}

/** Puts a text back where it was written, before whatever was written since, and says why if that isn't known. */
export const returnText = (text: string, reason: string | null): void => {
  const { composerText, setComposerText } = useDesktopPanelStore.getState()
  flushSync(() => setComposerText([text, composerText].filter(Boolean).join('\n')))
  showNotice(reason, !composerText && text.length <= LONGEST_PHRASE)
  selectPhraseBack()
  // Whoever wrote it will want to change it.
  sendFromRenderer('panel-focus')
}

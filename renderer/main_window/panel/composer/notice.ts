import { flushSync } from 'react-dom'
import { create } from 'zustand'
import { sendFromRenderer } from '#renderer/messaging'
import { goToEnd, selectField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** Commands are short. A longer text is worth more than the keys that it takes to select it. */
const LONGEST_PHRASE = 60

interface ComposerNotice {
  notice: string | null
  /** Set while the field holds just a phrase that came back. */
  isPhraseBack: boolean
  /** Set while the field holds a text that was sent when another one was worked on. */
  isTooEarly: boolean
}

const nothing: ComposerNotice = { notice: null, isPhraseBack: false, isTooEarly: false }

/** What the composer says about the last text that left it; gone with the next change. */
export const useComposerNotice = create<ComposerNotice>()(() => nothing)

export const showNotice = (notice: string | null, isPhraseBack = false): void =>
  useComposerNotice.setState({ ...nothing, notice, isPhraseBack })

/** Says why the field's text has to wait, for as long as it has to. */
export const showTooEarly = (): void => useComposerNotice.setState({ ...nothing, isTooEarly: true })

/** Takes a notice back that holds no longer, unless another stands there by now. */
export const withdrawNotice = (notice: string): void =>
  useComposerNotice.setState((state) => (state.notice === notice ? { notice: null } : state))

/** Lets the next phrase take the place of one that came back. The arrow keys keep it to be changed. */
export const selectPhraseBack = (): void => {
  if (useComposerNotice.getState().isPhraseBack) selectField()
}

/** Puts a text back where it was written, before whatever was written since. */
const putBack = (text: string) => {
  const { composerText, setComposerText } = useDesktopPanelStore.getState()
  flushSync(() => setComposerText([text, composerText].filter(Boolean).join('\n')))
}

/** Puts a text back that came while another one was worked on. It can be sent later as it stands. */
export const returnEarlyText = (text: string): void => {
  putBack(text)
  showTooEarly()
  goToEnd()
  sendFromRenderer('panel-focus')
}

/** Puts back a text that did nothing, and says why if that isn't known. */
export const returnText = (text: string, reason: string | null): void => {
  const isAlone = !useDesktopPanelStore.getState().composerText
  putBack(text)
  showNotice(reason, isAlone && text.length <= LONGEST_PHRASE)
  selectPhraseBack()
  // Whoever wrote it will want to change it.
  sendFromRenderer('panel-focus')
}

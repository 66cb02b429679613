import { create } from 'zustand'
import { sendFromRenderer } from '#renderer/messaging'
import { useDesktopPanelStore } from '../store/index.ts'

/** What the composer says about the last text that left it; gone with the next change. */
export const useComposerNotice = create<{ notice: string | null }>()(() => ({ notice: null }))

export const showNotice = (notice: string | null): void => useComposerNotice.setState({ notice })

/** Puts a text back where it was written, before whatever was written since, and says why. */
export const returnText = (text: string, reason: string): void => {
  const { composerText, setComposerText } = useDesktopPanelStore.getState()
  setComposerText([text, composerText].filter(Boolean).join('\n'))
  showNotice(reason)
  // Whoever wrote it will want to change it.
  sendFromRenderer('panel-focus')
}

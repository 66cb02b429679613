import { attachmentActions } from '#renderer/composer'
import { useDesktopPanelStore } from '../store/index.ts'

// The list is taken as it is when something changes: a dialog in which files are chosen may stay open for long.
const actions = attachmentActions((next) => {
  const { composerDraft, setComposerDraft } = useDesktopPanelStore.getState()
  setComposerDraft({ ...composerDraft, attachments: next(composerDraft.attachments) })
})

/** The files and folders that go with the panel's next text. They wait in the store, as the text does. */
export const useAttachments = () => ({
  attachments: useDesktopPanelStore((state) => state.composerDraft.attachments),
  ...actions,
})

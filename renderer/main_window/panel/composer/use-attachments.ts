import type { ChosenPath } from '#shared/ipc'
import { type PanelAttachment, toPanelAttachment } from '../modes/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** The files and folders that go with the next text. They wait in the store, as the text does. */
export const useAttachments = () => {
  const attachments = useDesktopPanelStore((state) => state.composerDraft.attachments)
  const change = (changed: readonly PanelAttachment[]) => {
    const { composerDraft, setComposerDraft } = useDesktopPanelStore.getState()
    setComposerDraft({ ...composerDraft, attachments: changed })
  }
  return {
    attachments,
    add(paths: readonly ChosenPath[]) {
      const known = new Set(attachments.map(({ path }) => path))
      const added = paths.filter(({ path }) => !known.has(path))
      change([
        ...attachments,
        ...added.map(({ path, isFolder }) => toPanelAttachment(path, isFolder ? 'folder' : 'file')),
      ])
    },
    remove: (path: string) => change(attachments.filter((attachment) => attachment.path !== path)),
    removeAll: () => change([]),
  }
}

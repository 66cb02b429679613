import { mergeAttachments, type PanelAttachment, toPanelAttachment } from '#renderer/context'
import type { ChosenPath } from '#shared/ipc'
import { useDesktopPanelStore } from '../store/index.ts'

/** As they are when something changes: a dialog in which files are chosen may stay open for long. */
const change = (next: (before: readonly PanelAttachment[]) => readonly PanelAttachment[]) => {
  const { composerDraft, setComposerDraft } = useDesktopPanelStore.getState()
  setComposerDraft({ ...composerDraft, attachments: next(composerDraft.attachments) })
}

const add = (paths: readonly ChosenPath[]) => {
  const added = paths.map(({ path, isFolder }) => toPanelAttachment(path, isFolder ? 'folder' : 'file'))
  change((before) => mergeAttachments(before, added))
}
const remove = (path: string) => change((before) => before.filter((attachment) => attachment.path !== path))
const removeAll = () => change(() => [])

/** The files and folders that go with the next text. They wait in the store, as the text does. */
export const useAttachments = () => ({
  attachments: useDesktopPanelStore((state) => state.composerDraft.attachments),
  add,
  remove,
  removeAll,
})

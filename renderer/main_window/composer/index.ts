/**
 * What the fields are made of in which people write to the assistant: in the panel, in the history, in projects.
 *
 * For others:
 * - `ComposerContextSelector`, `ContextPill`: the text that a request is about
 * - `useAttachmentList`, `AttachmentsRow`, `DropArea` and the notices: files and folders that go with it
 * - `ComposerMenu`, `useSolidWindow`: whatever opens above the field
 */
export { attachmentActions, useAttachmentList } from './attachment-list.ts'
export { AttachmentsOutsideWorkspaceNotice, ImageInputNotice } from './attachment-notices.tsx'
export { AttachmentsRow } from './attachments.tsx'
export { ComposerMenu } from './composer-menu.tsx'
export { ContextPill } from './context-pill.tsx'
export { ComposerContextSelector } from './context-selector.tsx'
export { DropArea } from './drop-area.tsx'
export { FloatingContext, useSolidWindow } from './solid-window.ts'

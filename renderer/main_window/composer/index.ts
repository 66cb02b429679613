/**
 * The parts of the fields in which people write to the assistant: in the panel, in the history, in projects.
 *
 * For others:
 * - `ComposerContextSelector`: what can go with a request
 * - `DropArea`: the files and folders that do
 * - `RequestParts`: all that goes with it
 * - `useUnsentRequest`: what somebody has begun to write, also after they left the page
 * - `ComposerMenu`, `useSolidWindow`: whatever opens above the field
 */
export { attachmentActions } from './attachment-list.ts'
export { ComposerMenu } from './composer-menu.tsx'
export { ComposerContextSelector } from './context-selector.tsx'
export { DropArea } from './drop-area.tsx'
export { RequestParts } from './request-parts.tsx'
export { FloatingContext, useSolidWindow } from './solid-window.ts'
export { useUnsentRequest } from './unsent-request.ts'

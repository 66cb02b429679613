/** What a request is about besides the words that were written for it. */
export {
  attachmentDisplayName,
  CONTEXT_SOURCES,
  type PanelAttachment,
  type PanelContextValue,
  toPanelAttachment,
} from './contexts.ts'
export { type CopyFallback, mergeAttachments, resolveContext } from './resolve-context.ts'
export { useShownRequestStore } from './shown-request.ts'

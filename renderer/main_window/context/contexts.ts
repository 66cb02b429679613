import type { Attachment } from '#shared/files'
import type { IconName } from '#shared/theme'

interface ContextSource {
  readonly id: string
  readonly labelKey: string
  readonly iconName: IconName
}

/** Where the text that a request is about may come from. */
export const CONTEXT_SOURCES = [
  { id: 'highlighted', labelKey: 'common:microphone.context.highlighted', iconName: 'notes' },
  { id: 'clipboard', labelKey: 'common:microphone.context.clipboard', iconName: 'files' },
  { id: 'other', labelKey: 'common:microphone.context.other', iconName: 'edit' },
] as const satisfies readonly ContextSource[]

export interface PanelContextValue {
  readonly source: (typeof CONTEXT_SOURCES)[number]['id']
  /** The text that was written for "other", or that was read when the context was used before. */
  readonly customText?: string
}

/** A file or folder that a request is about. */
export type PanelAttachment = Attachment

/** Finds a path's last name, on whichever system. */
export const attachmentDisplayName = (path: string): string =>
  path
    .replace(/[\\/]+$/, '')
    .split(/[\\/]/)
    .at(-1) ?? ''

export const toPanelAttachment = (path: string, kind: PanelAttachment['kind']): PanelAttachment => ({
  path,
  name: attachmentDisplayName(path) || path,
  kind,
})

import type { ExtensionKind } from '#shared/cloud'
import { EXTENSION_DEEP_LINK_ITEM_PARAM } from './deep-links.ts'

/** What the two kinds are called that people add: by their look, in links, and by their page. */
export const extensionKinds = {
  skill: { type: 'skill', section: 'skills', path: '/extensions/skills' },
  mcp: { type: 'tool', section: 'mcp', path: '/extensions/connectors' },
} as const satisfies Record<ExtensionKind, object>

/** Where a new one is made. */
export const newEntryPath = (kind: ExtensionKind): string => `${extensionKinds[kind].path}/new`

/** Where one is opened, changed or shared. */
export const entryPath = (kind: ExtensionKind, page: 'open' | 'edit' | 'share', id: string): string =>
  `${extensionKinds[kind].path}/${page}/${encodeURIComponent(id)}`

/** Leads to an installed one, by its own id or that of its entry in the registry. */
export const manageRoute = (kind: ExtensionKind, id: string): string =>
  `${extensionKinds[kind].path}?${new URLSearchParams({ [EXTENSION_DEEP_LINK_ITEM_PARAM]: id })}`

/**
 * The interface's own page: where it is, how it is served and what it may do.
 *
 * For others:
 * - `isOwnPage`: whether an address is the interface's own
 */

export { ENTRY_URL, isExternalUrl, isOwnPage, PAGE_SCHEME } from './address.ts'
export { contentPolicy, enginePolicy } from './content-policy.ts'
export { LOAD_ABORTED } from './load-aborted.ts'
export { createPageHandler } from './page-handler.ts'
export { limitPermissions } from './permissions.ts'
export { setVideoReferer } from './video-referer.ts'

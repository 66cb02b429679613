/** What the screens of extensions say and show alike: of what people have installed, and of what the registry offers. */
export {
  buildExtensionDeepLink,
  EXTENSION_DEEP_LINK_ITEM_PARAM,
} from './deep-links.ts'
export { type EntryAction, EntryActions } from './entry-actions.tsx'
export { EntryCard, EntryCards } from './entry-card.tsx'
export { DetailSection, ExtensionDetailDialog } from './extension-detail-dialog.tsx'
export { EXTENSION_TYPE_VISUALS, type ExtensionType } from './extension-type-badge.tsx'
export { entryPath, extensionKinds, manageRoute, newEntryPath } from './kinds.ts'
export {
  classifyRegistrationProvenance,
  provenanceLabel,
} from './provenance.ts'
export {
  installedExtensionKeys,
  isExtensionInstalled,
  newestTimestamp,
  publishedIconUrl,
  registrationMatchesQuery,
} from './registrations.ts'
export { reviewStatusChip, useReviewStatusNotifications } from './review-status.ts'
export { useCopyLink } from './use-copy-link.ts'

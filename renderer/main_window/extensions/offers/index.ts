/** What the registries offer, for people to install and rate. */
export { ExtensionInstallCard } from './extension-install-card.tsx'
export { type OfferKind, offerKinds } from './kinds.ts'
export { useExtensionRating } from './use-extension-rating.ts'
export { manageRoute } from './use-install.ts'

/** What the registries offer, for people to install and rate. */
export { ExtensionInstallCard } from './extension-install-card.tsx'
export { offerKinds } from './kinds.ts'
export { useExtensionRating } from './use-extension-rating.ts'

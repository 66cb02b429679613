/** The rows, columns and sections that screens are put together from. */
export { BorderedContentCard } from './bordered-content-card.ts'
export { MixinFadesDown, MixinFadesSideways } from './faded-ends.ts'
export { InteractionBlocker } from './interaction-blocker.tsx'
export * from './rows.ts'
export { StickyFooter, StickyFooterStretch } from './sticky-footer.ts'
export { TourTarget } from './tour-target.tsx'

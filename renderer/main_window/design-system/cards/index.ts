/** Cards, what they are made of, the grids that they stand in, and what stands there when there are none. */

export { MixinCardButton } from '../base/mixins.ts'
export { ActionCard, ActionCardWrapper, ExpanderTitle } from './action-card.tsx'
export * from './card-frame.ts'
export * from './card-styles.ts'
export { ClickableActionCard } from './clickable-action-card.tsx'
export { AccentPageBannerCard, EmptyState } from './empty-state.tsx'
export * from './grids.ts'
export { CardGrid, LaunchCardBase } from './launch-card.tsx'
export { MediaCard } from './media-card.tsx'
export { SettingsCard } from './settings-card.tsx'
export {
  /** @public */ HeaderTextWrap,
  IconCard,
  IconTileCard,
  ImageCard,
  PrefixedTitleCard,
  StatusCard,
} from './simple-cards.tsx'

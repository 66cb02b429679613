/** The specialised buttons: of the panel's actions and composers, favourites, copying, what happens once, pills and tabs. */
export { default as CopyButton } from './copy-button.tsx'
export { FooterButton, SendButton } from './footer-button.ts'
export { NorvantaActionButton } from './norvanta-action-button.tsx'
export { Pill, PillLabel } from './pill.ts'
export { FilterTabs, SimpleTab, SimpleTabContainer } from './simple-tab.ts'
export {
  default as SplitButton,
  /** @public */ SplitButtonGroup,
  /** @public */ SplitPrimaryButton,
  /** @public */ SplitSecondaryButton,
  /** @public */ SplitTruncatedLabel,
} from './split-button.tsx'
export { default as StarToggleButton } from './star-toggle-button.tsx'

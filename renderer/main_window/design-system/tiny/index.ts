/** Small facts and actions for dense views, all in one small type and one set of colours. */
export { TinyButton } from './tiny-button.tsx'
export { TinyLabel, TinyMetric, TinyValue } from './tiny-chips.tsx'
export { TinyIconButton, type TinyIconButtonProps } from './tiny-icon-button.tsx'
export { BoldTinyText, TinyButtonRow, TinyButtonWrapper, TinyRow, TinyText } from './tiny-row.ts'
export { TinySection } from './tiny-section.tsx'

/** Small facts and actions for dense views, all in one small type and one set of colours. */
export { TinyButton } from './tiny-button.tsx'
export { TinyLabel, TinyMetric, TinyValue } from './tiny-chips.tsx'
export { TinyIconButton, /** @public */ type TinyIconButtonProps } from './tiny-icon-button.tsx'
export {
  /** @public */ BoldTinyText,
  /** @public */ TinyButtonRow,
  TinyButtonWrapper,
  /** @public */ TinyRow,
  /** @public */ TinyText,
} from './tiny-row.ts'
export { TinySection } from './tiny-section.tsx'
export { ToolButton } from './tool-button.ts'

/** The one button and its wrappers. The specialised buttons built on it stand in `actions/`. */
export { focusRing, MixinFocusVisible } from '../base/mixins.ts'
export { Button, type ButtonProps } from './button.ts'
export {
  /** @public */ aaaSizeStyles,
  buttonBaseStyles,
  /** @public */ disabledButtonStyles,
  /** @public */ disabledTextButtonStyles,
  /** @public */ sizeStyles,
} from './button-styles.ts'
export { EasyButton, RemoveButton } from './easy-buttons.ts'
export { IconButton } from './icon-button.tsx'
export { PlainIconButton } from './plain-icon-button.ts'
export { PrevNextButtons } from './prev-next-buttons.tsx'
export { ProfileHeadingButton } from './profile-heading-button.ts'
export { QuickButton } from './quick-button.tsx'

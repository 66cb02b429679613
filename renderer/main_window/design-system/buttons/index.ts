/** The one button, its wrappers and the specialised buttons built on it. */
export { Button, type ButtonProps } from './button.tsx'
export {
  aaaSizeStyles,
  buttonBaseStyles,
  disabledButtonStyles,
  disabledTextButtonStyles,
  sizeStyles,
} from './button-styles.ts'

/** The product's marks and drawings. None has a name of its own for screen readers: who shows one gives it. */
export { GradientSwooshBackdrop, Wave1, Wave2 } from './backdrops.tsx'
export {
  DevicesArrowLeftIllustration,
  DevicesArrowRightIllustration,
} from './devices-arrow-illustrations.tsx'
export { FullLogo, FullLogoDark, NorvantaIcon, SvgFullLogo } from './logos.tsx'
export { MarkIcon } from './mark-icon.tsx'
export { SvgNorvy } from './norvy.tsx'
export { TypingDotsIcon } from './typing-dots-icon.tsx'

import { useTheme } from 'styled-components'
import {
  DevicesArrowLeftIllustration,
  DevicesArrowRightIllustration,
  FullLogo,
  FullLogoDark,
  GradientSwooshBackdrop,
  MarkIcon,
  NorvantaIcon,
  SvgFullLogo,
  SvgNorvy,
  TypingDotsIcon,
  Wave1,
  Wave2,
} from '#renderer/design-system/brand'

export const Logos = () => (
  <>
    {useTheme().mode === 'light' ? <FullLogo /> : <FullLogoDark />}
    <SvgFullLogo />
  </>
)

export const Marks = () => (
  <>
    <NorvantaIcon width="128" />
    <MarkIcon />
    <MarkIcon width="32" height="32" />
    <TypingDotsIcon />
  </>
)

export const Mascot = () => <SvgNorvy />

export const Illustrations = () => (
  <>
    <DevicesArrowLeftIllustration />
    <DevicesArrowRightIllustration />
  </>
)

export const Backdrops = () => (
  <>
    <GradientSwooshBackdrop width="200" height="230" />
    <Wave1 style={{ width: '100%' }} height="220" />
    <Wave2 style={{ width: '100%' }} height="220" />
  </>
)

import { styled } from 'styled-components'
import { TinyIconButton } from './tiny-icon-button.tsx'

/** An icon that is easy to hit, for what is done often or by people whose hands shake. */
export const ToolButton = styled(TinyIconButton).attrs(({ iconSize = 1.125, iconWeight = 'regular' }) => ({
  iconSize,
  iconWeight,
}))`
  width: 2.5rem;
  height: 2.5rem;
`

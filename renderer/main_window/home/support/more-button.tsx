import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'

/** Its words begin where everything else on the page does. */
const Toggle = styled(EasyButton)`
  align-self: start;
  margin-inline-start: -0.875rem;
`

/** Unfolds a list below it, and folds it again. */
export const MoreButton = ({ isOpen, ...rest }: ComponentProps<typeof EasyButton> & { isOpen: boolean }) => (
  <Toggle {...rest} $color="text" endIcon={isOpen ? 'collapseArrow' : 'expandArrow'} />
)

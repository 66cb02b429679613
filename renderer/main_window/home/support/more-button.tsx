import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'

const Toggle = styled(EasyButton)`
  align-self: start;
`

/** Unfolds a list below it, and folds it again. */
export const MoreButton = ({ isOpen, ...rest }: ComponentProps<typeof EasyButton> & { isOpen: boolean }) => (
  <Toggle {...rest} $color="text" endIcon={isOpen ? 'collapseArrow' : 'expandArrow'} />
)

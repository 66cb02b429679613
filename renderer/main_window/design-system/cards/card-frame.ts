import { styled } from 'styled-components'
import { borderRadius, boxShadow, transition } from '#shared/theme'

/** The plain frame of a card. */
export const CardFrame = styled.div`
  border-radius: ${borderRadius.card};
  overflow: hidden;

  @media (prefers-reduced-motion: no-preference) {
    transition: all ${transition.default};
  }
`

export const CardStyle = styled(CardFrame)`
  background: ${({ theme }) => theme.color.background};
`

export const ClickableCard = styled(CardStyle)`
  cursor: pointer;

  &:hover {
    box-shadow: ${boxShadow.hover};
  }

  &:focus-within {
    outline: 2px solid ${({ theme }) => theme.color.accent};
  }
`

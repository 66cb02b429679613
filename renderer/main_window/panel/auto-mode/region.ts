import { styled } from 'styled-components'

/** Announced when it gets its text; without one it takes no room. */
export const Region = styled.div`
  &:empty {
    margin-block-start: -0.75rem;
  }
`

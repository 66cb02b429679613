import { styled } from 'styled-components'
import { borderRadius, color } from '#shared/theme'

/** Keeps a width that its content can be read at: a narrower parent is overflowed, never squeezed into. */
export const BorderedContentCard = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  width: 100%;
  min-width: 23.75rem;
  max-width: 50rem;
  padding: 1rem;
  border: 1px solid ${color.secondary_light};
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.background};
  color: ${({ theme }) => theme.color.text};
  overflow: visible;

  & > * {
    margin: 0.5rem 1rem;
  }
`

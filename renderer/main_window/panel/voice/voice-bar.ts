import { styled } from 'styled-components'

/** The line in which the panel says how voice stands. */
export const VoiceBar = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
  min-height: 3.25rem;
`

export const VoiceTexts = styled.div`
  flex: 1;
  min-width: 6rem;
  max-width: 8.5rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.75rem;
  line-height: 1.35;
`

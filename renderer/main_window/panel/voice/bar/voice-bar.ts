import { styled } from 'styled-components'

/** The lines in which the panel says how voice stands. */
export const VoiceBar = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.5rem;
  min-height: 3.25rem;
`

export const VoiceStatus = styled.div`
  flex: 1;
  min-width: 4rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
  line-height: 1.35;
`

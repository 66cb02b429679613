import { styled } from 'styled-components'
import { LightSmall } from '#renderer/design-system/type'

/** A column of what is known of somebody. */
export const Details = styled.div`
  display: grid;
  gap: 0.625rem;
`

/** A fact with its icon before it. */
export const Detail = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.625rem;
  min-width: 0;
  overflow-wrap: anywhere;
`

export const Quiet = styled(LightSmall)`
  font-size: 0.8125rem;
`

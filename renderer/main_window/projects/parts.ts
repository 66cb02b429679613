import { styled } from 'styled-components'
import { groupFrame } from '#renderer/design-system/rows'
import { BodySmall } from '#renderer/design-system/type'

/** A second line. */
export const Muted = styled(BodySmall)`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  text-wrap: pretty;
`

export const Stack = styled.div<{ $gap?: number }>`
  display: flex;
  flex-direction: column;
  gap: ${({ $gap = 0.75 }) => $gap}rem;
  min-width: 0;
`

export const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
  min-width: 0;
`

export const Grow = styled.div`
  flex: 1 1 8rem;
  min-width: 0;
`

/** Rows on one ground, parted by lines. */
export const Sheet = styled.div`
  ${groupFrame}
`

/** Where something is on the disk. It may break anywhere: names can be longer than any line. */
export const Path = styled.span`
  font-family: ui-monospace, monospace;
  font-size: 0.8125rem;
  overflow-wrap: anywhere;
`

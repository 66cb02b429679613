import { styled } from 'styled-components'
import { Button } from './button.ts'

/** A button that isn't the first of its page, and is still easy to hit. */
export const EasyButton = styled(Button).attrs(({ $color = 'context', iconSize = 1.125 }) => ({
  $size: 'small',
  $color,
  iconSize,
}))`
  min-height: 2.5rem;
  padding-inline: 0.875rem;

  /* Without a frame its text ends at the edge, as everything below the heading does. */
  header > &.text-button:last-child {
    margin-inline-end: -0.875rem;
  }
`

/** Takes something away, and asks before it does or can be undone: quiet enough to stand in every row of a list. */
export const RemoveButton = styled(EasyButton).attrs({ $color: 'simple' })`
  &&:enabled {
    color: ${({ theme }) => theme.color.error};
  }
`

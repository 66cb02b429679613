import { styled } from 'styled-components'
import { Button, type ButtonProps } from '../buttons/index.ts'
import { ignoreSecondPress } from '../hooks/index.ts'

/**
 * Saves what was changed on a page. It comes with the first change and goes once that is saved, so the second press of a
 * double click may find it in the place of a switch, or a "Delete" in its own.
 */
export const SaveButton = styled(Button).attrs<ButtonProps>(({ onClick }) => ({
  onClick(event) {
    if (event.detail > 1) return
    ignoreSecondPress(event)
    onClick?.(event)
  },
}))``

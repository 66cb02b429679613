import { styled } from 'styled-components'
import { Button, type ButtonProps } from '../buttons/index.ts'
import { beganElsewhere, ignoreSecondPress } from '../hooks/index.ts'

/**
 * Does something once, also for a hand that trembles and presses twice. "Download" may be "Cancel" by then, and "Save" may
 * have gone from above a "Delete". One that has only just come under the pointer wasn't meant either.
 */
export const OnceButton = styled(Button).attrs<ButtonProps>(({ onClick }) => ({
  onClick(event) {
    if (beganElsewhere(event)) return
    ignoreSecondPress(event)
    onClick?.(event)
  },
}))``

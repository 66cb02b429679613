import { styled } from 'styled-components'
import { Button } from './button.ts'

/** Stands at the right end of the heading that it is put into. */
export const ProfileHeadingButton = styled(Button)`
  float: right;
  height: fit-content;
`

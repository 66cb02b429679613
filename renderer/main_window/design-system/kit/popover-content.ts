import { Dialog } from 'react-aria-components/Dialog'
import { styled } from 'styled-components'

/** What a `MenuPopover` holds when it is no menu: something to read, with a button or two. */
export const PopoverContent = styled(Dialog)`
  padding: 0.75rem;
  outline: none;
`

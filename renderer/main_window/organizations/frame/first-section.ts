import { styled } from 'styled-components'
import { Section } from '#renderer/design-system/headings'

/** Right below a page's header, which keeps its distance already. */
export const FirstSection = styled(Section)`
  margin-top: 0.5rem;
`

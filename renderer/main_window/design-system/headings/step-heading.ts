import { styled } from 'styled-components'
import NumberedSection from './numbered-section.tsx'

/** The heading of a question on a page that asks several, one after another. */
export const StepHeading = styled(NumberedSection)`
  margin-top: 0;
  padding-bottom: 0;
  border-bottom: 0;
`

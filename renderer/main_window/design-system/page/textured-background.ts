import { styled } from 'styled-components'
import { LandingBase } from '../landing/index.ts'

/** The ground of landing pages for a page that stands below the toolbar. */
export const TexturedBackground = styled(LandingBase)`
  min-height: calc(100vh - 186px);
`

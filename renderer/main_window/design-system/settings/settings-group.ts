import { styled } from 'styled-components'
import { groupFrame } from '../rows/index.ts'

/** Settings that belong together, on one ground. Their controls are equally wide, and end at one edge. */
export const SettingsGroup = styled.div`
  ${groupFrame}
  --settings-control-width: 14.5rem;
  --settings-row-align: center;
`

import { styled } from 'styled-components'

/**
 * Read by screen readers, seen by nobody: the names of controls that only show an icon. It takes no room at
 * all, whatever else styles it.
 */
export const VisuallyHidden = styled.span`
  position: absolute !important;
  width: 0 !important;
  height: 0 !important;
  margin: 0 !important;
  padding: 0 !important;
  border: 0 !important;
  overflow: hidden !important;
  clip-path: inset(50%) !important;
  white-space: nowrap !important;
`

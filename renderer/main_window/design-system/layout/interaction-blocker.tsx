import type { ReactNode } from 'react'
import { styled } from 'styled-components'

const DisabledWrapper = styled.div`
  position: relative;
  flex: 1;
  opacity: 0.5;
  pointer-events: none;
  user-select: none;

  & > .interaction-blocker {
    position: absolute;
    z-index: 1;
    inset: 0;
    cursor: not-allowed;
  }
`

/** Shows a whole area, but lets nobody use it. */
export const InteractionBlocker = ({
  children,
  disabled = true,
}: {
  children: ReactNode
  disabled?: boolean
}) =>
  disabled ? (
    <DisabledWrapper aria-disabled="true" aria-hidden="true" inert data-inert="true">
      {children}
      <div className="interaction-blocker" aria-hidden="true" />
    </DisabledWrapper>
  ) : (
    children
  )

import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { IconButton } from '#renderer/design-system/buttons'

const Row = styled.div`
  display: flex;
  align-items: flex-end;
  gap: 0.5rem;

  & > :first-child {
    flex: 1;
    min-width: 0;
  }
`

interface TextRowProps {
  /** Its field. */
  children: ReactNode
  /** The name of the button that takes it away. */
  removeLabel: string
  disabled: boolean
  onRemove(): void
}

/** One text of a list. */
export const TextRow = ({ children, removeLabel, disabled, onRemove }: TextRowProps) => (
  <Row>
    <div>{children}</div>
    <IconButton disabled={disabled} onClick={onRemove}>
      {removeLabel}
    </IconButton>
  </Row>
)

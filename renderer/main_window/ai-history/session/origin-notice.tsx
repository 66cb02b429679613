import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { LightXSmall } from '#renderer/design-system/type'
import type { IconName } from '#shared/theme'

const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem 1rem;
  overflow-wrap: anywhere;
`

interface OriginNoticeProps {
  /** What the session comes from. */
  children: string
  icon: IconName
  /** Names the button that leads there. */
  action: string
  onOpen(): void
}

/** Says above a session where it comes from, and leads there. */
export const OriginNotice = ({ children, icon, action, onOpen }: OriginNoticeProps) => (
  <Row>
    <LightXSmall>{children}</LightXSmall>
    <EasyButton startIcon={icon} onClick={onOpen}>
      {action}
    </EasyButton>
  </Row>
)

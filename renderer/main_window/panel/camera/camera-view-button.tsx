import { styled } from 'styled-components'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import type { IconName } from '#shared/theme'

/** Stands on the camera's picture, whatever that shows. */
const Round = styled(FooterButton)`
  border-color: ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
`

interface CameraViewButtonProps {
  icon: IconName
  label: string
  tooltip: string
  onClick(): void
}

export const CameraViewButton = ({ icon, label, tooltip, onClick }: CameraViewButtonProps) => (
  <Tooltip text={tooltip}>
    <Round aria-label={label} onClick={onClick}>
      <Icon name={icon} size={1.125} />
    </Round>
  </Tooltip>
)

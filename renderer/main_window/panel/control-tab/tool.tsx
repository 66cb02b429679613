import type { ComponentProps } from 'react'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import type { IconName } from '#shared/theme'

interface ToolProps extends ComponentProps<'button'> {
  icon: IconName
  label: string
  /** For what is switched on and off. */
  isOn?: boolean
}

/** A button beside the list of commands. */
export const Tool = ({ icon, label, isOn, ...rest }: ToolProps) => (
  <Tooltip text={label} placement="top">
    <FooterButton $borderless $isActive={isOn} aria-pressed={isOn} aria-label={label} {...rest}>
      <Icon name={icon} size={1.125} weight={isOn ? 'fill' : undefined} />
    </FooterButton>
  </Tooltip>
)

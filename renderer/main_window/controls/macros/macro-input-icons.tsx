import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { type CommandTypeDisplay, commandTypesDisplay } from '#shared/commands'
import type { MacroCommand } from '#shared/devices'

const Accented = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

interface InputIconProps {
  type: keyof typeof commandTypesDisplay
  size?: number
}

export const InputIcon = ({ type, size = 32 }: InputIconProps) => {
  const { t } = useTranslation()
  // A later version may know more kinds.
  const display: CommandTypeDisplay | undefined = commandTypesDisplay[type]
  if (!display) return null
  const { icon, alt } = display
  return (
    <Accented name={icon} size={size} ariaLabel={t(alt)} title={t('common:macros.uses', { alt: t(alt) })} />
  )
}

interface MacroInputIconsProps {
  commands: readonly MacroCommand[]
  size?: number
}

/** One icon for each kind of input, in the order in which they come. */
export const MacroInputIcons = ({ commands, size = 34 }: MacroInputIconsProps) =>
  [...new Set(commands.map(({ commandType }) => commandType))].map((type) => (
    <InputIcon key={type} type={type} size={size} />
  ))

import { useTranslation } from 'react-i18next'
import { OptionCards } from '#renderer/design-system/fields'
import { type CommandType, commandOptions, commandTypesDisplay } from '#shared/commands'

interface KindChoiceProps {
  label: string
  value: CommandType
  onChange(kind: CommandType): void
}

/** How a control is given, in one view of all kinds. */
export const KindChoice = (props: KindChoiceProps) => {
  const { t } = useTranslation()
  const options = commandOptions.map((kind) => {
    const { icon, title } = commandTypesDisplay[kind]
    return { value: kind, label: t(title), icon }
  })
  return <OptionCards {...props} options={options} />
}

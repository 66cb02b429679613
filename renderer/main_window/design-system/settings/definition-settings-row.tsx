import { useTranslation } from 'react-i18next'
import { SettingsRow, type SettingsRowProps } from './settings-row.tsx'

/** What a row needs to know of a setting. */
export interface SettingDefinition {
  id: string
  /** Full translation keys. */
  labelKey: string
  descriptionKey?: string
}

/** What the rows with a ready-made control are given. They keep nothing themselves. */
export interface SettingControl<Value> {
  definition: SettingDefinition
  value?: Value | null
  /** `isFinished` is false while the user is still at it. */
  onChange(value: Value, isFinished: boolean): void
}

export const titleIdOf = ({ id }: SettingDefinition) => `${id}-label`

type DefinitionSettingsRowProps = Omit<SettingsRowProps, 'title' | 'titleId' | 'description' | 'onChange'> & {
  definition: SettingDefinition
  /** Taken like every row takes them; the control in `children` has its own. */
  value?: unknown
  onChange?: unknown
}

/** The row of a setting around a control of the caller's own. */
export const DefinitionSettingsRow = ({
  definition,
  value: _value,
  onChange: _onChange,
  ...rest
}: DefinitionSettingsRowProps) => {
  const { t } = useTranslation()
  const { labelKey, descriptionKey } = definition
  return (
    <SettingsRow
      {...rest}
      title={t(labelKey)}
      titleId={titleIdOf(definition)}
      description={descriptionKey && t(descriptionKey)}
    />
  )
}

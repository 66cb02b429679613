import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Switch } from '../fields/index.ts'
import { Select } from '../kit/index.ts'
import { CommonRowWrapper } from '../layout/index.ts'
import { DefinitionSettingsRow, type SettingControl, titleIdOf } from './definition-settings-row.tsx'

export const SwitchSettingsRow = ({
  definition,
  value,
  onChange,
  thin,
}: SettingControl<boolean> & { thin?: boolean }) => (
  <CommonRowWrapper>
    <DefinitionSettingsRow definition={definition} thin={thin}>
      <Switch
        aria-labelledby={titleIdOf(definition)}
        checked={Boolean(value)}
        onChange={({ target }) => onChange(target.checked, true)}
      />
    </DefinitionSettingsRow>
  </CommonRowWrapper>
)

const CompactSelect = styled(Select)`
  width: var(--settings-control-width);
  min-width: 150px;
` as typeof Select

interface SelectSettingsRowProps<Value extends string | number> extends SettingControl<NoInfer<Value>> {
  options: readonly { value: Value; labelKey: string }[]
}

export const SelectSettingsRow = <Value extends string | number>({
  definition,
  value,
  onChange,
  options,
}: SelectSettingsRowProps<Value>) => {
  const { t } = useTranslation()
  return (
    <DefinitionSettingsRow definition={definition}>
      <CompactSelect
        aria-labelledby={titleIdOf(definition)}
        size="small"
        options={options.map(({ value, labelKey }) => ({ value, label: t(labelKey) }))}
        value={value}
        onChange={(value) => onChange(value, true)}
      />
    </DefinitionSettingsRow>
  )
}

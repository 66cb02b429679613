import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { StyledTextField, type TextFieldProps } from '../fields/index.ts'
import { Icon } from '../icons/index.ts'
import { DefinitionSettingsRow, type SettingControl, titleIdOf } from './definition-settings-row.tsx'

interface TextSettingsRowProps extends SettingControl<string> {
  config?: Pick<TextFieldProps, 'multiline' | 'minRows' | 'maxRows'> & { placeholderKey?: string }
}

/** What both rows tell their text field. */
const useTextControl = ({ definition, value, onChange, config = {} }: TextSettingsRowProps) => {
  const { t } = useTranslation()
  const { placeholderKey, ...field } = config
  return {
    ...field,
    'aria-labelledby': titleIdOf(definition),
    fullWidth: true,
    placeholder: placeholderKey && t(placeholderKey),
    value: value ?? '',
    onChange: ({ target }: { target: { value: string } }) => onChange(target.value, false),
    onBlur: ({ target }: { target: { value: string } }) => onChange(target.value, true),
  }
}

const Below = styled.div`
  margin-top: 0.5rem;
`

/** Several lines need the whole width, below the title. */
export const TextSettingsRow = (props: TextSettingsRowProps) => {
  const field = <StyledTextField {...useTextControl(props)} />
  if (props.config?.multiline)
    return <DefinitionSettingsRow definition={props.definition} suffixComponent={<Below>{field}</Below>} />
  return (
    <DefinitionSettingsRow definition={props.definition} wrap>
      {field}
    </DefinitionSettingsRow>
  )
}

const CompactField = styled(StyledTextField)`
  min-width: 250px;
`

/** For names and other short texts, which stand beside their title. */
export const EditableTextSettingsRow = (props: TextSettingsRowProps) => (
  <DefinitionSettingsRow definition={props.definition}>
    <CompactField {...useTextControl(props)} size="small" startAdornment={<Icon name="edit" size={1} />} />
  </DefinitionSettingsRow>
)

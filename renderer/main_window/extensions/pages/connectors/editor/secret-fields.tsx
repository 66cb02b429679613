import { type ReactNode, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { FieldName, StyledTextField, type TextFieldProps } from '#renderer/design-system/fields'
import { ToolButton } from '#renderer/design-system/tiny'
import { type DraftSecret, type DraftSecrets, withAddedField } from './draft.ts'

const Whole = styled.fieldset`
  min-width: 0;
  margin: 0;
  padding: 0;
  border: 0;
`

const Group = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  padding-inline-start: 1rem;
  border-inline-start: 2px solid ${({ theme }) => theme.color.border};
`

/** Within the frame of their field. */
const EndButton = styled(ToolButton)`
  margin-inline-end: -0.5rem;
`

const AddButton = styled(EasyButton).attrs({ $color: 'simple', startIcon: 'plus' })`
  margin-inline-end: -0.625rem;
`

interface SecretFieldProps extends Omit<TextFieldProps, 'type'> {
  /** There is one already, which nobody sees again. */
  isStored: boolean
}

/** Takes a key or a password, and shows neither. */
export const SecretField = ({ isStored, error, helperText, ...rest }: SecretFieldProps) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      {...rest}
      fullWidth
      type="password"
      autoComplete="off"
      placeholder={isStored ? t('common:mcp.editor.secretSet') : undefined}
      error={error}
      helperText={error ? t('common:mcp.editor.valueMissing') : helperText}
    />
  )
}

interface SecretFieldsProps {
  label: string
  /** The question of the field that adds another one; without it the names are settled. */
  addLabel?: string
  help?: ReactNode
  value: DraftSecrets
  /** Whether fields without a value are marked. */
  hasMistakes: boolean
  onChange(value: DraftSecrets): void
}

/** Values that each have a name of their own, such as the variables of a program's environment. */
export const SecretFields = ({ label, addLabel, help, value, hasMistakes, onChange }: SecretFieldsProps) => {
  const { t } = useTranslation()
  const labelId = useId()
  const adding = useRef<HTMLInputElement>(null)
  const { fields, added } = value
  const forget = (field: DraftSecret) => {
    if (addLabel === undefined) {
      const empty = { ...field, value: '', isStored: false }
      return onChange({ added, fields: fields.map((one) => (one === field ? empty : one)) })
    }
    onChange({ added, fields: fields.filter((one) => one !== field) })
    adding.current?.focus()
  }
  const add = () => {
    if (added.trim()) onChange(withAddedField(value))
    else adding.current?.focus()
  }
  return (
    <Whole aria-labelledby={labelId}>
      <FieldName as="div" id={labelId}>
        {label}
      </FieldName>
      <Group>
        {fields.map((field) => (
          <SecretField
            key={field.name}
            autoFocus={addLabel !== undefined && !field.isStored && !field.value}
            label={field.name}
            isStored={field.isStored}
            value={field.value}
            error={hasMistakes && !field.value && !field.isStored}
            onChange={({ target }) =>
              onChange({
                added,
                fields: fields.map((one) => (one === field ? { ...field, value: target.value } : one)),
              })
            }
            endAdornment={
              <EndButton
                icon="delete"
                variant="diminished"
                label={t('common:mcp.editor.removeValue', { name: field.name })}
                tooltip={t('common:mcp.editor.removeValue', { name: field.name })}
                onClick={() => forget(field)}
              />
            }
          />
        ))}
        {addLabel !== undefined && (
          <StyledTextField
            ref={adding}
            fullWidth
            label={addLabel}
            value={added}
            helperText={help}
            onChange={({ target }) => {
              const changed = { fields, added: target.value }
              // What follows the name is the value, and nobody should read it.
              onChange(/\S\s*[=:]/.test(target.value) ? withAddedField(changed) : changed)
            }}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
              event.preventDefault()
              add()
            }}
            endAdornment={<AddButton onClick={add}>{t('common:mcp.editor.addValue')}</AddButton>}
          />
        )}
      </Group>
    </Whole>
  )
}

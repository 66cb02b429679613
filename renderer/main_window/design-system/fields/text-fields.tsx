import type { ChangeEvent, ComponentProps, FocusEvent, ReactNode, Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'
import { ErrorText } from '../content/index.ts'
import { Icon } from '../icons/index.ts'
import { StyledTextField } from './styled-text-field.tsx'

const Warning = styled.span`
  display: flex;
  align-items: baseline;
  gap: 0.5rem;
  color: ${({ theme }) => theme.color.error};

  ${ErrorText} {
    text-align: start;
  }
`

interface WarningTextFieldProps {
  ref?: Ref<HTMLInputElement>
  label?: ReactNode
  value?: string
  placeholder?: string
  hasError?: boolean
  helperTextMessageOnError?: ReactNode
  onChange?(event: ChangeEvent<HTMLInputElement> | FocusEvent<HTMLInputElement>): void
  /** Attributes of the input element. */
  inputProps?: ComponentProps<'input'>
  helperTextSuccess?: ReactNode
  /** Without it `onChange` runs when the field is focused, so that its value is checked again. */
  onFocus?(event: FocusEvent<HTMLInputElement>): void
}

/** A text field that says what is wrong with its value. */
export const WarningTextField = ({
  hasError = false,
  helperTextMessageOnError,
  onChange,
  inputProps,
  helperTextSuccess,
  onFocus = onChange,
  ...rest
}: WarningTextFieldProps) => (
  <StyledTextField
    {...rest}
    {...inputProps}
    fullWidth
    size="medium"
    type="text"
    error={hasError}
    onChange={onChange as ComponentProps<typeof StyledTextField>['onChange']}
    onFocus={onFocus}
    helperText={
      hasError && helperTextMessageOnError ? (
        <Warning>
          <Icon name="warning" size={1} />
          <ErrorText as="span">{helperTextMessageOnError}</ErrorText>
        </Warning>
      ) : (
        helperTextSuccess
      )
    }
  />
)

const SpacedField = styled(StyledTextField)`
  margin: 16px 0 8px;
`

/** Within the field's border. */
const innerCorner = `calc(${borderRadius.md} - 1px)`

const EndPanel = styled.button`
  display: flex;
  align-items: center;
  align-self: stretch;
  margin-inline-end: -0.75rem;
  padding: 0.25rem 0.5rem;
  border: 0;
  border-inline-start: 1px solid ${({ theme }) => theme.input.border};
  border-radius: 0 ${innerCorner} ${innerCorner} 0;
  background: none;
  color: ${({ theme }) => theme.color.link};
  cursor: pointer;
  ${MixinFocusVisible}

  &:hover:not(:disabled) {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:disabled {
    color: inherit;
    cursor: not-allowed;
  }
`

interface DuplicableTextFieldProps
  extends Pick<ComponentProps<typeof StyledTextField>, 'value' | 'onChange' | 'readOnly' | 'disabled'> {
  inputLabel?: ReactNode
  /** A press on the field does what the button does. */
  onClick?(): void
  /** The button's name for screen readers. */
  actionLabel: string
  icon?: IconName
  iconSize?: number
}

/** A text with something to do with it at its end, such as copying it. */
export const DuplicableTextField = ({
  inputLabel,
  onClick,
  actionLabel,
  icon = 'duplicate',
  iconSize = 32,
  ...rest
}: DuplicableTextFieldProps) => (
  <SpacedField
    {...rest}
    fullWidth
    label={inputLabel}
    onClick={() => onClick?.()}
    endAdornment={
      <EndPanel type="button" aria-label={actionLabel} disabled={rest.disabled} onClick={() => onClick?.()}>
        <Icon name={icon} size={iconSize} />
      </EndPanel>
    }
  />
)

interface DescriptionFieldProps {
  value?: string
  onUpdate(field: 'description', text: string): void
}

export const DescriptionField = ({ value = '', onUpdate }: DescriptionFieldProps) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      fullWidth
      multiline
      minRows={4}
      maxRows={4}
      label={t('common:description')}
      placeholder="-"
      value={value}
      onChange={({ target }) => onUpdate('description', target.value)}
    />
  )
}

import { type ChangeEvent, type ComponentProps, type ReactNode, type Ref, useId } from 'react'
import { css, styled } from 'styled-components'
import { type FieldSize, fieldFrame } from '../kit/index.ts'
import { FieldName } from './field-name.ts'

const Field = styled.div<{ $fullWidth: boolean }>`
  display: inline-flex;
  flex-direction: column;
  width: ${({ $fullWidth }) => ($fullWidth ? '100%' : '16rem')};
  max-width: 100%;
`

const Frame = styled.div<{ $size: FieldSize; $invalid: boolean; $multiline: boolean }>`
  ${fieldFrame}
  ${({ $multiline }) =>
    $multiline &&
    css`
      align-items: flex-start;
      padding-block: 0.5rem;
    `}
`

/** It reaches to the frame, where nothing stands between them, so that no press inside the frame misses it. */
const Control = styled.input<{ $rows?: { min: number; max?: number } }>`
  flex: 1;
  align-self: stretch;
  width: 100%;
  min-width: 0;
  padding: 0;

  &:first-child {
    margin-inline-start: -0.75rem;
    padding-inline-start: 0.75rem;
  }

  &:last-child {
    margin-inline-end: -0.75rem;
    padding-inline-end: 0.75rem;
  }

  border: 0;
  outline: none !important;
  background: none;
  color: inherit;
  font: inherit;
  line-height: 1.5;
  text-overflow: ellipsis;

  &::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    opacity: 1;
  }

  ${({ $rows }) =>
    $rows &&
    css`
      field-sizing: content;
      min-height: calc(${$rows.min * 1.5}em + 1rem);
      ${$rows.max && `max-height: calc(${$rows.max * 1.5}em + 1rem);`}
      margin-block: -0.5rem;
      padding-block: 0.5rem;
      resize: none;
    `}
`

const Helper = styled.div<{ $invalid: boolean }>`
  margin: ${({ theme }) => `${theme.component.helperText.marginTop} 0 0 ${theme.component.helperText.marginLeft}`};
  color: ${({ theme, $invalid }) => ($invalid ? theme.color.error : theme.color.textBodyLight)};
  font-size: ${({ theme }) => theme.component.helperText.fontSize};
  line-height: ${({ theme }) => theme.component.helperText.lineHeight};
`

type TextElement = HTMLInputElement | HTMLTextAreaElement

export interface TextFieldProps extends Omit<ComponentProps<'input'>, 'size' | 'onChange' | 'ref'> {
  ref?: Ref<HTMLInputElement>
  onChange?(event: ChangeEvent<TextElement>): void
  label?: ReactNode
  /** Under the field. */
  helperText?: ReactNode
  error?: boolean
  size?: FieldSize
  fullWidth?: boolean
  /** Takes several lines, and grows with them from `minRows` to `maxRows`. */
  multiline?: boolean
  minRows?: number
  maxRows?: number
  startAdornment?: ReactNode
  endAdornment?: ReactNode
}

/** The text field of every form. What isn't said here is an attribute of its input element. */
export const StyledTextField = ({
  ref,
  id: givenId,
  className,
  label,
  helperText,
  error = false,
  size = 'medium',
  fullWidth = false,
  multiline = false,
  minRows = 1,
  maxRows,
  startAdornment,
  endAdornment,
  ...rest
}: TextFieldProps) => {
  const ownId = useId()
  const id = givenId ?? ownId
  const helperId = `${id}-helper`
  return (
    <Field className={className} $fullWidth={fullWidth}>
      {label && <FieldName htmlFor={id}>{label}</FieldName>}
      <Frame $size={size} $invalid={error} $multiline={multiline}>
        {startAdornment}
        <Control
          aria-invalid={error || undefined}
          aria-describedby={helperText ? helperId : undefined}
          {...rest}
          id={id}
          ref={ref}
          as={multiline ? 'textarea' : 'input'}
          $rows={multiline ? { min: minRows, max: maxRows } : undefined}
        />
        {endAdornment}
      </Frame>
      {helperText && (
        <Helper id={helperId} $invalid={error}>
          {helperText}
        </Helper>
      )}
    </Field>
  )
}

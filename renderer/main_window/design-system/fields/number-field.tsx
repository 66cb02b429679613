import { useState } from 'react'
import { StyledTextField, type TextFieldProps } from './styled-text-field.tsx'

interface NumberFieldProps
  extends Omit<TextFieldProps, 'type' | 'value' | 'defaultValue' | 'onChange' | 'multiline'> {
  value: number | null | undefined
  /** Told with every change, not only when the field is left: people save without leaving it. */
  onChange(value: number): void
  min?: number
  max?: number
}

/** A text field for a number. An empty one counts as 0, or as the least that there is. */
export const NumberField = ({ value, onChange, min, max, ...rest }: NumberFieldProps) => {
  /** What stands there while somebody types, such as nothing before the first digit. */
  const [text, setText] = useState<string | null>(null)
  const within = (number: number) =>
    Math.min(max ?? Number.POSITIVE_INFINITY, Math.max(min ?? Number.NEGATIVE_INFINITY, number))
  return (
    <StyledTextField
      {...rest}
      type="number"
      min={min}
      max={max}
      value={text ?? value ?? ''}
      onChange={({ target }) => {
        setText(target.value)
        const number = Number(target.value)
        if (Number.isFinite(number)) onChange(within(number))
      }}
      onBlur={(event) => {
        setText(null)
        rest.onBlur?.(event)
      }}
    />
  )
}

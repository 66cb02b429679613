import { type ReactNode, useId } from 'react'
import { styled } from 'styled-components'
import { FieldName } from './field-name.ts'
import { Radio } from './switch.tsx'

const Group = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

const Choices = styled.div<{ $row: boolean }>`
  display: flex;
  flex-flow: ${({ $row }) => ($row ? 'row wrap' : 'column')};
  align-items: flex-start;
  gap: 1rem 1.5rem;
  padding-block: 0.5rem;
`

interface RadioGroupProps<Value extends string> {
  label: ReactNode
  options: readonly { readonly value: Value; readonly label: ReactNode }[]
  value: NoInfer<Value> | null
  onChange(value: NoInfer<Value>): void
  /** Tells groups of one form apart. */
  name?: string
  /** The choices stand beside one another, as far as there is room. */
  row?: boolean
  disabled?: boolean
  className?: string
}

/** One choice out of a few that fit into a word or two. */
export const RadioGroup = <Value extends string>({
  label,
  options,
  value,
  onChange,
  name,
  row = false,
  disabled,
  className,
}: RadioGroupProps<Value>) => {
  const id = useId()
  return (
    <Group className={className} role="radiogroup" aria-labelledby={id}>
      <FieldName as="span" id={id}>
        {label}
      </FieldName>
      <Choices $row={row}>
        {options.map((option) => (
          <Radio
            key={option.value}
            name={name ?? id}
            value={option.value}
            checked={option.value === value}
            disabled={disabled}
            onChange={() => onChange(option.value)}
          >
            {option.label}
          </Radio>
        ))}
      </Choices>
    </Group>
  )
}

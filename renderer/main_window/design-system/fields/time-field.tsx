import { parseTime } from '@internationalized/date'
import { type FocusEvent, type ReactNode, useState } from 'react'
import { Label, TimeField as PlainTimeField } from 'react-aria-components/TimeField'
import { styled } from 'styled-components'
import { Frame, Part, Parts } from './date-time-field.tsx'
import { FieldName } from './field-name.ts'

const Field = styled(PlainTimeField)`
  display: flex;
  flex-direction: column;
  width: fit-content;
  max-width: 100%;
`

interface TimeFieldProps {
  label: ReactNode
  /** "16:00". */
  value: string
  onChange(value: string): void
}

/** A time of the day. While a part of it is empty, the last whole time holds: nobody means midnight by that. */
export const TimeField = ({ label, value, onChange }: TimeFieldProps) => {
  /** How often somebody has left it with a part empty: it begins anew then, with the time that holds. */
  const [renewals, setRenewals] = useState(0)
  const [isWhole, setIsWhole] = useState(true)
  const leave = ({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) => {
    const isLeft = !currentTarget.contains(relatedTarget)
    if (!isLeft || !currentTarget.querySelector('[data-placeholder]')) return
    setIsWhole(true)
    setRenewals((before) => before + 1)
  }
  return (
    <Field
      key={renewals}
      value={isWhole ? parseTime(value) : null}
      onChange={(time) => {
        setIsWhole(time !== null)
        if (time) onChange(time.toString().slice(0, 'hh:mm'.length))
      }}
    >
      <FieldName as={Label}>{label}</FieldName>
      <Frame onBlur={leave}>
        <Parts>{(part) => <Part segment={part} />}</Parts>
      </Frame>
    </Field>
  )
}

import { fromDate, getLocalTimeZone, now } from '@internationalized/date'
import { type ReactNode, useId } from 'react'
import { Button } from 'react-aria-components/Button'
import {
  Calendar,
  CalendarCell,
  CalendarGrid,
  DateInput,
  DatePicker,
  DateSegment,
  Group,
  Label,
  Popover,
} from 'react-aria-components/DatePicker'
import { Dialog } from 'react-aria-components/Dialog'
import { Heading } from 'react-aria-components/Heading'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { focusRing } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { type FieldSize, fieldFrame, floatingSurface } from '../kit/index.ts'
import { FieldName } from './field-name.ts'

const Field = styled(DatePicker)`
  display: flex;
  flex-direction: column;
  width: fit-content;
  max-width: 100%;
`

/** The frame of a field into which a date or a time is typed part by part. */
export const Frame = styled(Group)<{ $size?: FieldSize }>`
  ${fieldFrame}
`

export const Parts = styled(DateInput)`
  display: flex;
  flex-wrap: wrap;
`

export const Part = styled(DateSegment)`
  padding: 0.125rem 0.125rem;
  border-radius: ${borderRadius.sm};
  outline: none;
  white-space: pre;

  &[role='spinbutton'] {
    min-width: 1.5rem;
    text-align: center;
  }

  &[data-placeholder] {
    color: ${({ theme }) => theme.input.placeholder};
  }

  &:focus {
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
  }
`

const PlainButton = styled(Button)`
  display: grid;
  flex-shrink: 0;
  place-items: center;
  width: 2.5rem;
  height: 2.5rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.md};
  background: none;
  color: inherit;
  cursor: pointer;

  &[data-hovered] {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[data-focus-visible] {
    ${focusRing}
  }

  &:disabled {
    opacity: 0.45;
    cursor: default;
  }
`

const Opener = styled(PlainButton)`
  margin-inline: auto -0.625rem;
`

const Floating = styled(Popover)`
  ${floatingSurface}
`

const Month = styled.header`
  display: flex;
  align-items: center;
  justify-content: space-between;

  h2 {
    margin: 0;
    font-size: 1rem;
    font-weight: 500;
  }
`

/** As high as the longest month, or the way to the next one would move away from under the pointer. */
const Weeks = styled.div`
  min-height: ${2 + 6 * 2.5}rem;
`

const Days = styled(CalendarGrid)`
  border-spacing: 0;

  th {
    height: 2rem;
    color: ${({ theme }) => theme.color.textBodyLight};
    font-size: 0.8125rem;
    font-weight: 400;
  }

  td {
    padding: 0;
  }
`

const Day = styled(CalendarCell)`
  display: grid;
  place-items: center;
  width: 2.5rem;
  height: 2.5rem;
  border-radius: ${borderRadius.md};
  outline: none;
  cursor: pointer;

  &[data-hovered] {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[data-selected] {
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
  }

  &[data-focus-visible] {
    ${focusRing}
  }

  &[data-outside-month] {
    display: none;
  }

  &[data-disabled] {
    opacity: 0.45;
    cursor: default;
  }
`

/** Named by itself alone: who says the field's name means the field. */
const CalendarButton = () => {
  const id = useId()
  return (
    <Opener id={id} aria-labelledby={id}>
      <Icon name="calendar" size={1.25} />
    </Opener>
  )
}

interface DateTimeFieldProps {
  label: ReactNode
  /** Shown and understood in this computer's time zone. */
  value: Date | null
  onChange(value: Date | null): void
  /** Offers no day before today. */
  isFuture?: boolean
  /** Asks for the day alone. */
  isWholeDay?: boolean
  disabled?: boolean
}

/** A moment, typed part by part or chosen from a calendar. */
export const DateTimeField = ({
  label,
  value,
  onChange,
  isFuture = false,
  isWholeDay = false,
  disabled = false,
}: DateTimeFieldProps) => (
  <Field
    value={value && fromDate(value, getLocalTimeZone())}
    onChange={(moment) => onChange(moment?.toDate(getLocalTimeZone()) ?? null)}
    minValue={isFuture ? now(getLocalTimeZone()) : undefined}
    granularity={isWholeDay ? 'day' : 'minute'}
    hideTimeZone
    isDisabled={disabled}
  >
    <FieldName as={Label}>{label}</FieldName>
    <Frame>
      <Parts>{(part) => <Part segment={part} />}</Parts>
      <CalendarButton />
    </Frame>
    <Floating>
      <Dialog>
        <Calendar>
          <Month>
            <PlainButton data-again slot="previous">
              <Icon name="back" size={1} />
            </PlainButton>
            <Heading />
            <PlainButton data-again slot="next">
              <Icon name="forward" size={1} />
            </PlainButton>
          </Month>
          <Weeks>
            <Days>{(date) => <Day date={date} />}</Days>
          </Weeks>
        </Calendar>
      </Dialog>
    </Floating>
  </Field>
)

import { styled } from 'styled-components'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import { FieldName } from '#renderer/design-system/fields'
import { firstCharacters } from '#shared/lib'
import { borderRadius } from '#shared/theme'
import { weekdayName } from '../schedule-texts.ts'

const Group = styled.fieldset`
  min-width: 0;
  margin: 0;
  padding: 0;
  border: 0;
`

const Days = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const Day = styled.button`
  width: 2.75rem;
  height: 2.75rem;
  padding: 0;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.875rem;
  cursor: pointer;

  abbr {
    text-decoration: none;
  }

  &[aria-pressed='true'] {
    border-color: ${({ theme }) => theme.button.accent.background};
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
    font-weight: 600;
  }

  ${MixinFocusVisible}

  @media (forced-colors: active) {
    &[aria-pressed='true'] {
      background: Highlight;
      color: HighlightText;
      forced-color-adjust: none;
    }
  }
`

interface DayButtonsProps {
  label: string
  /** From 0, a Sunday, to 6. */
  days: readonly number[]
  chosen: readonly number[]
  onToggle(day: number): void
}

/** The days of a week, each switched on or off by itself. */
export const DayButtons = ({ label, days, chosen, onToggle }: DayButtonsProps) => (
  <Group>
    <FieldName as="legend">{label}</FieldName>
    <Days>
      {days.map((day) => (
        <Day
          key={day}
          type="button"
          aria-label={weekdayName(day, 'long')}
          aria-pressed={chosen.includes(day)}
          onClick={() => onToggle(day)}
        >
          <abbr title={weekdayName(day, 'long')}>{firstCharacters(weekdayName(day, 'short'), 2)}</abbr>
        </Day>
      ))}
    </Days>
  </Group>
)

import { range, xor } from 'es-toolkit'
import { useEffect, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import {
  Checkbox,
  DateTimeField,
  FieldName,
  NumberField,
  OptionStrip,
  TimeField,
} from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { VisuallyHidden } from '#renderer/design-system/type'
import { SCHEDULE_FREQUENCIES, type ScheduleSpec } from '#shared/schedule'
import { unitOf } from '../schedule-texts.ts'
import { DayButtons } from './day-buttons.tsx'
import { type EditedSchedule, editedScheduleOf, hasTimeOfDay, scheduleOf } from './edited-schedule.ts'

const TEXTS = 'common:scheduledTasks'

/** With more, no date is left for the next run. */
const LONGEST_INTERVAL = 999

const Stack = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 1rem;
  min-width: 0;
`

const Fields = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: flex-end;
  gap: 0.875rem 1rem;
  max-width: 100%;
`

const Short = styled.div`
  width: 5rem;
`

/** As tall as the fields beside it. */
const EndsOn = styled.div`
  display: flex;
  align-items: center;
  min-height: 2.75rem;
`

interface ScheduleEditorProps {
  /** With which it begins. */
  value: ScheduleSpec
  /** Told with every change, and once at the beginning. */
  onChange(schedule: ScheduleSpec): void
}

interface PartProps {
  edited: EditedSchedule
  change(part: Partial<EditedSchedule>): void
}

const Repetition = ({ edited, change }: PartProps) => {
  const { t } = useTranslation()
  const unitId = useId()
  const { frequency, interval, days, dayOfMonth, time } = edited
  const units = SCHEDULE_FREQUENCIES.map((value) => ({
    value,
    label: t(`${TEXTS}.summary.unit.${unitOf[value]}`, { count: interval }),
  }))
  return (
    <>
      <Fields>
        <Short>
          <NumberField
            fullWidth
            min={1}
            max={LONGEST_INTERVAL}
            label={t(`${TEXTS}.editor.every`)}
            value={interval}
            onChange={(number) => change({ interval: Math.trunc(number) || 1 })}
          />
        </Short>
        <div>
          <FieldName as="div" id={unitId}>
            {t(`${TEXTS}.editor.units`)}
          </FieldName>
          <Select
            aria-labelledby={unitId}
            options={units}
            value={frequency}
            onChange={(chosen) => change({ frequency: chosen })}
          />
        </div>
        {frequency === 'monthly' && (
          <Short>
            <NumberField
              fullWidth
              min={1}
              max={31}
              label={t(`${TEXTS}.editor.dayOfMonth`)}
              value={dayOfMonth}
              onChange={(number) => change({ dayOfMonth: Math.trunc(number) || 1 })}
            />
          </Short>
        )}
        {hasTimeOfDay(frequency) && (
          <TimeField
            label={t(`${TEXTS}.editor.atTime`)}
            value={time}
            onChange={(chosen) => change({ time: chosen })}
          />
        )}
      </Fields>
      {frequency === 'weekly' && (
        <DayButtons
          label={t(`${TEXTS}.editor.onDays`)}
          days={range(7)}
          chosen={days}
          onToggle={(day) => change({ days: xor(days, [day]) })}
        />
      )}
    </>
  )
}

/** Lets people choose when a task runs: once, or again and again. */
export const ScheduleEditor = ({ value, onChange }: ScheduleEditorProps) => {
  const { t } = useTranslation()
  const [openedAt] = useState(() => Date.now())
  const [edited, setEdited] = useState(() => editedScheduleOf(value, openedAt))
  const change = (part: Partial<EditedSchedule>) =>
    setEdited((before) => ({ ...before, isStartDay: true, ...part }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever listens may be another function each time
  useEffect(() => onChange(scheduleOf(edited, openedAt)), [edited, openedAt])
  const { kind, runAt, startAt, hasEnd, endDate } = edited
  const endsOn = t(`${TEXTS}.editor.endsOn`)
  return (
    <Stack>
      <OptionStrip
        label={t(`${TEXTS}.editor.kindLabel`)}
        options={(['once', 'recurring'] as const).map((kind) => ({
          value: kind,
          label: t(`${TEXTS}.editor.${kind}`),
        }))}
        value={kind}
        onChange={(chosen) => change({ kind: chosen })}
      />
      {kind === 'once' ? (
        <DateTimeField
          label={t(`${TEXTS}.editor.runAt`)}
          value={runAt}
          onChange={(date) => change({ runAt: date })}
        />
      ) : (
        <>
          <Repetition edited={edited} change={change} />
          <Fields>
            <DateTimeField
              isWholeDay={hasTimeOfDay(edited.frequency)}
              label={t(`${TEXTS}.editor.startAt`)}
              value={startAt}
              onChange={(date) => change({ startAt: date })}
            />
            <EndsOn>
              <Checkbox checked={hasEnd} onChange={({ target }) => change({ hasEnd: target.checked })}>
                {endsOn}
              </Checkbox>
            </EndsOn>
            {hasEnd && (
              <DateTimeField
                isWholeDay
                label={<VisuallyHidden>{endsOn}</VisuallyHidden>}
                value={endDate}
                onChange={(date) => change({ endDate: date })}
              />
            )}
          </Fields>
        </>
      )}
    </Stack>
  )
}

import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FormGroup, NumberField, RadioGroup } from '#renderer/design-system/fields'
import { type StepEditorProps, withStep } from './step-editors.ts'

/** Further apart than the fields of one direction, so that it shows which distance belongs to which. */
const Axes = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
`

interface AxisProps {
  label: string
  distanceLabel: string
  name: string
  /** For numbers below 0 and above. */
  titles: readonly [below: string, above: string]
  /** What 0 counts as, before somebody chooses. */
  zero: 'below' | 'above'
  value: number
  disabled: boolean
  onChange(value: number): void
}

/** A distance and its direction, which are one number in the profile. */
const Axis = ({ label, distanceLabel, name, titles, zero, value, disabled, onChange }: AxisProps) => {
  const { t } = useTranslation()
  // A distance of 0 has no direction of its own, and the chosen one must not be forgotten meanwhile.
  const [chosen, setChosen] = useState(zero)
  const direction = value === 0 ? chosen : value < 0 ? 'below' : 'above'
  const move = (distance: number, to: 'below' | 'above') => {
    setChosen(to)
    onChange(to === 'below' && distance > 0 ? -distance : distance)
  }
  const [below, above] = titles
  return (
    <FormGroup>
      <RadioGroup
        row
        label={label}
        name={name}
        options={[
          { value: 'above', label: t(`common:event.direction.${above}Title`) },
          { value: 'below', label: t(`common:event.direction.${below}Title`) },
        ]}
        value={direction}
        disabled={disabled}
        onChange={(to) => move(Math.abs(value), to)}
      />
      <NumberField
        fullWidth
        label={distanceLabel}
        min={0}
        value={Math.abs(value)}
        disabled={disabled}
        onChange={(distance) => move(distance, direction)}
      />
    </FormGroup>
  )
}

/** How far and where a step moves the pointer, and how far it turns the wheel. */
export const MouseMoveStepEditor = ({
  macro,
  event,
  eventIndex,
  isPreview = false,
  onChange,
}: StepEditorProps) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:event.mouseMove.${name}`)
  return (
    <Axes>
      <Axis
        label={text('horizontal')}
        distanceLabel={text('horizontalPixels')}
        name={`${eventIndex}-horizontal-mouse`}
        titles={['left', 'right']}
        zero="below"
        value={event.mouseMoveX ?? 0}
        disabled={isPreview}
        onChange={(mouseMoveX) => onChange(withStep(macro, eventIndex, { mouseMoveX }))}
      />
      <Axis
        label={text('vertical')}
        distanceLabel={text('verticalPixels')}
        name={`${eventIndex}-vertical-mouse`}
        titles={['up', 'down']}
        zero="above"
        value={event.mouseMoveY ?? 0}
        disabled={isPreview}
        onChange={(mouseMoveY) => onChange(withStep(macro, eventIndex, { mouseMoveY }))}
      />
      <Axis
        label={text('wheelTitle')}
        distanceLabel={text('wheelSteps')}
        name={`${eventIndex}-wheel-mouse`}
        titles={['wheelUp', 'wheelDown']}
        zero="above"
        value={event.mouseMoveScroll ?? 0}
        disabled={isPreview}
        onChange={(mouseMoveScroll) => onChange(withStep(macro, eventIndex, { mouseMoveScroll }))}
      />
    </Axes>
  )
}

import type { PointerEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FormGroup, NumberField } from '#renderer/design-system/fields'
import { BodySmall } from '#renderer/design-system/type'
import { borderRadius } from '#shared/theme'
import { type StepEditorProps, withStep } from './step-editors.ts'

const PAD_PX = 200
const KNOB_PX = 60
/** From the middle to the end of the way. */
const REACH_PX = (PAD_PX - KNOB_PX) / 2
const FULL_PERCENT = 100

const Sticks = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(14rem, 100%), 1fr));
  gap: 1.5rem;
`

const Pad = styled.div`
  position: relative;
  width: ${PAD_PX}px;
  height: ${PAD_PX}px;
  margin: 0 auto 0.5rem;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.input.background};
  cursor: pointer;
  touch-action: none;

  &[aria-disabled='true'] {
    opacity: 0.5;
    pointer-events: none;
  }
`

const Knob = styled.span`
  position: absolute;
  top: ${REACH_PX}px;
  left: ${REACH_PX}px;
  width: ${KNOB_PX}px;
  height: ${KNOB_PX}px;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.accent};
`

/** A stick goes as far as its ring, in every direction. */
const limited = (x: number, y: number) => {
  const way = Math.max(1, Math.hypot(x, y))
  return { x: Math.round((x / way) * FULL_PERCENT), y: Math.round((y / way) * FULL_PERCENT) }
}

interface StickProps {
  name: string
  /** Percent of the full way, right and up. */
  x: number
  y: number
  labels: readonly [x: string, y: string]
  disabled: boolean
  onChange(position: { x: number; y: number }): void
}

/** A stick to drag, with two fields beside it that do the same without a pointer. */
const Stick = ({ name, x, y, labels, disabled, onChange }: StickProps) => {
  const follow = (event: PointerEvent<HTMLDivElement>) => {
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect()
    const across = (event.clientX - left - width / 2) / REACH_PX
    const up = -(event.clientY - top - height / 2) / REACH_PX
    onChange(limited(across, up))
  }
  const field = { fullWidth: true, min: -FULL_PERCENT, max: FULL_PERCENT, disabled }
  return (
    <FormGroup role="group" aria-label={name}>
      <Pad
        aria-hidden
        aria-disabled={disabled}
        onPointerDown={(event) => {
          event.currentTarget.setPointerCapture(event.pointerId)
          follow(event)
        }}
        onPointerMove={(event) => {
          if (event.currentTarget.hasPointerCapture(event.pointerId)) follow(event)
        }}
      >
        <Knob
          style={{
            transform: `translate(${(x / FULL_PERCENT) * REACH_PX}px, ${(-y / FULL_PERCENT) * REACH_PX}px)`,
          }}
        />
      </Pad>
      <NumberField {...field} label={labels[0]} value={x} onChange={(x) => onChange({ x, y })} />
      <NumberField {...field} label={labels[1]} value={y} onChange={(y) => onChange({ x, y })} />
    </FormGroup>
  )
}

/** How far a step moves the two sticks of a gamepad. */
export const JoystickStepEditor = ({
  macro,
  event,
  eventIndex,
  isPreview = false,
  onChange,
}: StepEditorProps) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:event.joystickMove.${name}`)
  return (
    <>
      <Sticks>
        <Stick
          name={text('leftStick')}
          x={event.joystickLeftMoveX ?? 0}
          y={event.joystickLeftMoveY ?? 0}
          labels={[text('leftX'), text('leftY')]}
          disabled={isPreview}
          onChange={({ x, y }) =>
            onChange(withStep(macro, eventIndex, { joystickLeftMoveX: x, joystickLeftMoveY: y }))
          }
        />
        <Stick
          name={text('rightStick')}
          x={event.joystickRightMoveX ?? 0}
          y={event.joystickRightMoveY ?? 0}
          labels={[text('rightX'), text('rightY')]}
          disabled={isPreview}
          onChange={({ x, y }) =>
            onChange(withStep(macro, eventIndex, { joystickRightMoveX: x, joystickRightMoveY: y }))
          }
        />
      </Sticks>
      <BodySmall>{text('hint')}</BodySmall>
    </>
  )
}

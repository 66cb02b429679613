import { useImperativeHandle, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import type { EditedMacro } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { borderRadius } from '#shared/theme'
import { MacroEventDescription } from '../macro-event-description.tsx'
import { StepMark } from '../macro-event-icon.tsx'
import { MacroStepEditor } from './macro-step-editor.tsx'

const Steps = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const ClosedStep = styled.button`
  display: grid;
  grid-template-columns: auto auto minmax(0, 1fr);
  align-items: center;
  gap: 0.75rem;
  width: 100%;
  min-height: 3rem;
  padding: 0.5rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.background};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  cursor: pointer;

  &:hover {
    border-color: ${({ theme }) => theme.color.link};
  }
`

const Place = styled.span`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-weight: 500;
`

const Add = styled(Button).attrs({ $color: 'text' })`
  align-self: flex-start;
  min-height: 2.5rem;
`

export interface MacroStepsHandle {
  /** Opens the first step, or the only one that there is to make. */
  start(): void
}

interface MacroStepsProps {
  ref?: React.Ref<MacroStepsHandle>
  macro: EditedMacro
  disabled?: boolean
  onChange(macro: EditedMacro): void
  onAddStep(macro: EditedMacro): void
}

interface OpenStep {
  index: number
  /** Tells one opening from the next: what was typed into fields must not show in those of another step. */
  opening: number
}

/** The steps of a macro. One is open at a time, so that each of its buttons has a name that no other has. */
export const MacroSteps = ({ ref, macro, disabled = false, onChange, onAddStep }: MacroStepsProps) => {
  const { t } = useTranslation()
  const add = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState<OpenStep | null>(
    macro.events.length === 1 ? { index: 0, opening: 0 } : null,
  )
  const show = (index: number) => setOpen({ index, opening: (open?.opening ?? 0) + 1 })
  const addStep = () => {
    show(macro.events.length)
    onAddStep(macro)
  }
  useImperativeHandle(ref, () => ({ start: () => (macro.events.length > 0 ? show(0) : addStep()) }))

  return (
    <Steps>
      {macro.events.map((event, index) =>
        index === open?.index ? (
          <MacroStepEditor
            key={`open ${open.opening}`}
            macro={macro}
            event={event}
            eventIndex={index}
            isPreview={disabled}
            takesFocus={open.opening > 0}
            onChange={onChange}
            onMoved={(to) => {
              if (to === null) add.current?.focus()
              setOpen(to === null ? null : { ...open, index: to })
            }}
          />
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place
          <ClosedStep key={index} type="button" onClick={() => show(index)}>
            <Place>{index + 1}</Place>
            <StepMark event={event} />
            <MacroEventDescription event={event} />
          </ClosedStep>
        ),
      )}
      <Add ref={add} startIcon="plus" disabled={disabled} onClick={addStep}>
        {t('common:macros.addStep')}
      </Add>
    </Steps>
  )
}

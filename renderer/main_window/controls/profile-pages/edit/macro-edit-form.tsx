import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ControlInputRow } from '#renderer/controls/inputs'
import { MacroSteps, macroActions } from '#renderer/controls/macros'
import type { EditedMacro } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { StyledTextField } from '#renderer/design-system/fields'
import { LabelSmall } from '#renderer/design-system/type'

const Group = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const GroupTitle = styled(LabelSmall).attrs({ as: 'h3' })`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
`

const Add = styled(Button).attrs({ $color: 'text' })`
  align-self: flex-start;
  min-height: 2.5rem;
`

export const inputFieldId = ({ id }: EditedMacro, position: number) => `${id}-input-${position}`

interface MacroEditFormProps {
  macro: EditedMacro
  disabled: boolean
  onAddInput(macro: EditedMacro): void
}

/** Changes a macro's name, inputs and steps. */
export const MacroEditForm = ({ macro, disabled, onAddInput }: MacroEditFormProps) => {
  const { t } = useTranslation()
  const addInput = useRef<HTMLButtonElement>(null)
  return (
    <>
      <StyledTextField
        fullWidth
        autoFocus
        label={t('common:macros.name.label')}
        placeholder={t('common:macros.name.placeholder')}
        value={macro.name ?? ''}
        disabled={disabled}
        onChange={({ target }) => macroActions.handleNameChange(target.value, macro)}
      />
      <Group>
        <GroupTitle>{t('common:macros.inputs')}</GroupTitle>
        {macro.commands.map(({ command, commandType }, position) => (
          <ControlInputRow
            // biome-ignore lint/suspicious/noArrayIndexKey: two inputs may be the same
            key={position}
            id={inputFieldId(macro, position)}
            commandType={commandType}
            value={command}
            disabled={disabled}
            onChange={(value) => macroActions.handleCommandChange(value, macro, position)}
            onRemove={() => {
              addInput.current?.focus()
              macroActions.handleRemoveCommand(macro, position)
            }}
          />
        ))}
        <Add ref={addInput} startIcon="plus" disabled={disabled} onClick={() => onAddInput(macro)}>
          {t('common:macros.addInput')}
        </Add>
      </Group>
      <Group>
        <GroupTitle>{t('common:macros.steps')}</GroupTitle>
        <MacroSteps
          macro={macro}
          disabled={disabled}
          onChange={macroActions.handleMacroChange}
          onAddStep={macroActions.handleAddStep}
        />
      </Group>
    </>
  )
}

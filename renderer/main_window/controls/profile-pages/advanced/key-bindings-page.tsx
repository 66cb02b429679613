import { memo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ControlInputRow, InputTypeChooser } from '#renderer/controls/inputs'
import { UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { InputChip } from '#renderer/design-system/content'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { RadioGroup } from '#renderer/design-system/fields'
import { useScrollToQueryParam } from '#renderer/design-system/hooks'
import { getCommandDisplayName } from '#shared/commands'
import type { KeybindingViewModel, MacroCommand } from '#shared/devices'
import { SaveFooter } from '../frame/save-footer.tsx'
import { SectionCard } from './section-card.tsx'
import { SectionPage } from './section-page.tsx'

const TextButton = styled(Button).attrs({ $color: 'text' })`
  align-self: flex-start;
  min-height: 2.5rem;
`

const SHOWN_INPUTS = 2

const Inputs = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const changeInputs = (key: string, to: (inputs: MacroCommand[]) => MacroCommand[]) => {
  const { commandKeyMappings, updateCommandKeyMappings, setHasChanges } = useEditProfileStore.getState()
  updateCommandKeyMappings(
    commandKeyMappings.map((binding) =>
      binding.key === key ? { ...binding, commands: to(binding.commands) } : binding,
    ),
  )
  setHasChanges(true)
}
const fieldId = (key: string, position: number) => `${key}-input-${position}`

interface BindingProps {
  binding: KeybindingViewModel
  disabled: boolean
  onAddInput(binding: KeybindingViewModel): void
}

const Binding = memo(({ binding, disabled, onAddInput }: BindingProps) => {
  const { t } = useTranslation()
  const { key, displayName, commands } = binding
  return (
    <SectionCard
      id={key}
      title={displayName || key}
      summary={commands.slice(0, SHOWN_INPUTS).map(({ command }, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two inputs may be the same
        <InputChip key={position}>{getCommandDisplayName(command, t)}</InputChip>
      ))}
    >
      <Inputs>
        {commands.map((input, position) => (
          <ControlInputRow
            // biome-ignore lint/suspicious/noArrayIndexKey: two inputs may be the same
            key={position}
            id={fieldId(key, position)}
            commandType={input.commandType}
            value={input.command}
            disabled={disabled}
            onChange={(command) =>
              changeInputs(key, (inputs) => inputs.with(position, { ...input, command }))
            }
            onRemove={() => {
              document.getElementById(key)?.focus()
              changeInputs(key, (inputs) => inputs.toSpliced(position, 1))
            }}
          />
        ))}
        <TextButton startIcon="plus" disabled={disabled} onClick={() => onAddInput(binding)}>
          {t('common:profileEditor.keys.addInput')}
        </TextButton>
      </Inputs>
    </SectionCard>
  )
})

type Reset = 'default' | 'empty'

const ResetKeys = ({ disabled }: { disabled: boolean }) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:profileEditor.keys.${name}`)
  const [option, setOption] = useState<Reset | null>(null)
  const close = () => setOption(null)
  const reset = () => {
    const { resetKeybindingsToDefault, resetKeybindingsToEmpty } = useEditProfileStore.getState()
    if (option === 'empty') resetKeybindingsToEmpty()
    else resetKeybindingsToDefault()
    close()
  }
  return (
    <>
      <TextButton startIcon="repeat" disabled={disabled} onClick={() => setOption('default')}>
        {text('reset')}
      </TextButton>
      <ConfirmDialog
        open={option !== null}
        title={text('resetTitle')}
        description={text('resetDescription')}
        confirmButtonText={text('reset')}
        confirmIcon="repeat"
        cancelButtonText={t('common:cancel')}
        onConfirm={reset}
        onCancel={close}
        onClose={close}
      >
        <RadioGroup
          label={text('reset')}
          name="resetOption"
          options={[
            { value: 'default', label: text('resetDefault') },
            { value: 'empty', label: text('resetEmpty') },
          ]}
          value={option}
          onChange={setOption}
        />
      </ConfirmDialog>
    </>
  )
}

/** What presses each key of the keyboard, the mouse and the gamepad. */
const KeyBindingsEditor = () => {
  const bindings = useEditProfileStore((state) => state.commandKeyMappings)
  const isPreview = useEditProfileStore((state) => state.isPreview)
  /** The key that waits for the kind of its next input. */
  const [waiting, setWaiting] = useState<KeybindingViewModel | null>(null)
  const [ask] = useState(() => (binding: KeybindingViewModel) => {
    useEditProfileStore.getState().setHasChanges(true)
    setWaiting(binding)
  })
  useScrollToQueryParam()
  return (
    <>
      <ResetKeys disabled={isPreview} />
      {bindings.map((binding) => (
        <Binding key={binding.key} binding={binding} disabled={isPreview} onAddInput={ask} />
      ))}
      <InputTypeChooser
        open={waiting !== null}
        fieldId={waiting ? fieldId(waiting.key, waiting.commands.length) : ''}
        onClose={() => setWaiting(null)}
        onCommandTypeSelected={(commandType) => {
          setWaiting(null)
          if (waiting) changeInputs(waiting.key, (inputs) => [...inputs, { command: '', commandType }])
        }}
      />
      <UnsavedProfileDialog />
      <SaveFooter />
    </>
  )
}

export const KeyBindingsPage = () => {
  const { t } = useTranslation()
  return (
    <SectionPage title={t('common:keys.title')} description={t('common:profileEditor.keys.description')}>
      <KeyBindingsEditor />
    </SectionPage>
  )
}

import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import {
  ChoicesField,
  FieldName,
  FormGroup,
  NumberField,
  StyledTextField,
} from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { getDefaultKeyMapping } from '#shared/devices'
import { JoystickStepEditor } from '../joystick-step-editor.tsx'
import { MouseMoveStepEditor } from '../mouse-move-step-editor.tsx'
import { type StepEditorProps, withStep } from '../step-editors.ts'
import { TalkbackField } from '../talkback-field.tsx'

const FullSelect = styled(Select)`
  width: 100%;
` as typeof Select

const KeysField = ({ macro, event, eventIndex, isPreview, onChange }: StepEditorProps) => {
  const { t } = useTranslation()
  const locale = useEditProfileStore((state) => state.defaultLocale)
  return (
    <ChoicesField
      label={t('common:event.keys')}
      placeholder={t('common:event.addKey')}
      options={getDefaultKeyMapping(locale).map(({ key, displayName }) => ({
        value: key,
        label: displayName,
      }))}
      values={(event.keys ?? []).filter(Boolean)}
      disabled={isPreview}
      onChange={(keys) => onChange(withStep(macro, eventIndex, { keys: keys.length > 0 ? keys : [''] }))}
    />
  )
}

type Hold = 'tap' | 'holdFor' | 'hold'
const FIRST_HOLD_MS = 500

const HoldFields = ({ macro, event, eventIndex, isPreview, onChange }: StepEditorProps) => {
  const { t } = useTranslation()
  const labelId = useId()
  const time = event.holdTimeMilliseconds ?? 0
  const hold: Hold = time > 0 ? 'holdFor' : event.isKeyLatch ? 'hold' : 'tap'
  const change = (holdTimeMilliseconds: number, isKeyLatch: boolean) =>
    onChange(withStep(macro, eventIndex, { holdTimeMilliseconds, isKeyLatch }))
  return (
    <>
      <div>
        <FieldName as="span" id={labelId}>
          {t('common:event.keyPress.how')}
        </FieldName>
        <FullSelect
          aria-labelledby={labelId}
          disabled={isPreview}
          options={(['tap', 'holdFor', 'hold'] as const).map((value) => ({
            value,
            label: t(`common:event.keyPress.${value}Title`),
          }))}
          value={hold}
          onChange={(to) => change(to === 'holdFor' ? FIRST_HOLD_MS : 0, to === 'hold')}
        />
      </div>
      {hold === 'holdFor' && (
        <NumberField
          fullWidth
          label={t('common:event.milliseconds')}
          // With 0 it would be no hold any more.
          min={1}
          value={time}
          disabled={isPreview}
          onChange={(value) => change(value, false)}
        />
      )}
    </>
  )
}

const TimeField = ({ macro, event, eventIndex, isPreview, onChange }: StepEditorProps) => {
  const { t } = useTranslation()
  return (
    <NumberField
      fullWidth
      label={t('common:event.milliseconds')}
      min={0}
      value={event.holdTimeMilliseconds}
      disabled={isPreview}
      onChange={(holdTimeMilliseconds) => onChange(withStep(macro, eventIndex, { holdTimeMilliseconds }))}
    />
  )
}

const TextField = ({ macro, event, eventIndex, isPreview, onChange }: StepEditorProps) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      fullWidth
      multiline
      maxRows={8}
      label={t('common:event.text')}
      value={event.typedPhrase ?? ''}
      disabled={isPreview}
      onChange={({ target }) => onChange(withStep(macro, eventIndex, { typedPhrase: target.value }))}
    />
  )
}

/** A control that a device or Norvanta brings along, with a text for those that take one. */
const CustomControlFields = ({ macro, event, eventIndex, isPreview, onChange }: StepEditorProps) => {
  const { t } = useTranslation()
  const labelId = useId()
  const groups = useGlobalCustomControlsStore((state) => state.profileCustomControls)
  const controls = groups.flatMap((group) => group.controls.map((control) => ({ ...control, group })))
  const chosen = controls.find(({ id }) => id === event.deviceTypeCustomActionId)
  const takesText = chosen?.isPrefixVoiceCommand || event.additionalInputContent
  return (
    <FormGroup>
      <div>
        <FieldName as="span" id={labelId}>
          {t('common:control')}
        </FieldName>
        <FullSelect
          aria-labelledby={labelId}
          disabled={isPreview}
          options={controls.map(({ id, name, group }) => ({ value: id, label: `${group.name}: ${name}` }))}
          value={event.deviceTypeCustomActionId}
          onChange={(id) => {
            const { deviceTypeId } = controls.find((control) => control.id === id)?.group ?? {}
            onChange(withStep(macro, eventIndex, { deviceTypeCustomActionId: id, deviceTypeId }))
          }}
        />
      </div>
      {takesText && (
        <StyledTextField
          fullWidth
          label={t('common:event.custom.content')}
          value={event.additionalInputContent ?? ''}
          disabled={isPreview}
          onChange={({ target }) =>
            onChange(withStep(macro, eventIndex, { additionalInputContent: target.value }))
          }
        />
      )}
    </FormGroup>
  )
}

/** What has to be said about a step besides its kind. */
export const StepFields = (props: StepEditorProps) => {
  const { macro, event, eventIndex, isPreview, onChange } = props
  switch (event.eventType) {
    case 'KeyPress':
      return (
        <>
          <KeysField {...props} />
          <HoldFields {...props} />
        </>
      )
    case 'KeyRelease':
    case 'KeyToggle':
      return <KeysField {...props} />
    case 'Pause':
      return <TimeField {...props} />
    case 'Type':
      return <TextField {...props} />
    case 'PlayAudio':
      return (
        <TalkbackField
          value={event.outputSpeech ?? ''}
          disabled={isPreview}
          onChange={(outputSpeech) => onChange(withStep(macro, eventIndex, { outputSpeech }))}
        />
      )
    case 'MouseMove':
      return <MouseMoveStepEditor {...props} />
    case 'JoysticksMove':
      return (
        <>
          <JoystickStepEditor {...props} />
          <TimeField {...props} />
        </>
      )
    case 'DeviceTypeCustomAction':
      return <CustomControlFields {...props} />
    default:
      return null
  }
}

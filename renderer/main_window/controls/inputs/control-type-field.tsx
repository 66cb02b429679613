import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { TalkbackField } from '#renderer/controls/macros'
import { FieldName, StyledTextField, type TextFieldProps } from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import {
  type CommandType,
  externalKeyboardCommands,
  faceCommands,
  headCommands,
  hotkeyPrefix,
  tiltControls,
} from '#shared/commands'

/** "motion" and "spoken" stand in older profiles. */
type InputKind = CommandType | 'motion' | 'spoken'

interface InputFieldProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'label' | 'placeholder'> {
  value: string
  onChange(command: string): void
}

interface TextInputProps extends InputFieldProps {
  label: string
  placeholder: string
}

const TextInput = ({ onChange, ...rest }: TextInputProps) => (
  <StyledTextField fullWidth {...rest} onChange={({ target }) => onChange(target.value)} />
)

const VoiceInputField = (props: InputFieldProps) => {
  const { t } = useTranslation()
  return <TextInput {...props} label={t('common:voice.title')} placeholder={t('common:voice.placeholder')} />
}

const OtherCommandField = (props: InputFieldProps) => {
  const { t } = useTranslation()
  return (
    <TextInput {...props} label={t('common:other.control')} placeholder={t('common:other.placeholder')} />
  )
}

/** People see and write the button's name; commands have their mark before it. */
const HotkeyNameField = ({ value, onChange, ...rest }: InputFieldProps) => {
  const { t } = useTranslation()
  return (
    <TextInput
      {...rest}
      label={t('common:hotkey.name')}
      placeholder={t('common:hotkey.placeholder')}
      value={value.replace(hotkeyPrefix, '')}
      onChange={(name) => onChange(hotkeyPrefix + name.replace(hotkeyPrefix, ''))}
    />
  )
}

const FullSelect = styled(Select)`
  width: 100%;
` as typeof Select

interface ChoiceInputProps extends Pick<InputFieldProps, 'value' | 'onChange' | 'disabled' | 'id'> {
  label: string
  controls: readonly { readonly value: string; readonly label: string }[]
}

const ChoiceInput = ({ label, controls, ...rest }: ChoiceInputProps) => {
  const labelId = useId()
  return (
    <div>
      <FieldName as="span" id={labelId}>
        {label}
      </FieldName>
      <FullSelect {...rest} aria-labelledby={labelId} options={controls} />
    </div>
  )
}

type ChoiceFieldProps = Omit<ChoiceInputProps, 'label' | 'controls'>

interface TitledControl {
  readonly value: string
  readonly title: string
  /** Signs and letters are the same everywhere. */
  readonly translationKey?: string
}

const useTitled = (
  controls: readonly TitledControl[],
  keyOf: (control: TitledControl) => string | undefined,
) => {
  const { t } = useTranslation()
  return controls.map((control) => {
    const key = keyOf(control)
    return { value: control.value, label: key ? t(key) : control.title }
  })
}
const titleOf = ({ title }: TitledControl) => title

const ExpressionField = (props: ChoiceFieldProps) => {
  const { t } = useTranslation()
  return (
    <ChoiceInput
      {...props}
      label={t('common:expression.title')}
      controls={useTitled(faceCommands, titleOf)}
    />
  )
}

const HeadMovementField = (props: ChoiceFieldProps) => {
  const { t } = useTranslation()
  return <ChoiceInput {...props} label={t('common:head.title')} controls={useTitled(headCommands, titleOf)} />
}

const ExternalKeyField = (props: ChoiceFieldProps) => {
  const { t } = useTranslation()
  const controls = useTitled(externalKeyboardCommands, ({ translationKey }) => translationKey)
  return <ChoiceInput {...props} label={t('common:keys.external')} controls={controls} />
}

/** Nothing reports such movements any more. */
const MotionField = (props: ChoiceFieldProps) => {
  const { t } = useTranslation()
  const label = `${t('common:motion.title')} - ${t('common:motion.deprecated')}`
  return <ChoiceInput {...props} disabled label={label} controls={useTitled(tiltControls, titleOf)} />
}

interface ControlTypeFieldProps extends InputFieldProps {
  /** The kind of input. */
  control: InputKind
}

/** The field in which an input of this kind is given; nothing for a kind that this version doesn't know. */
export const ControlTypeField = ({ control, ...props }: ControlTypeFieldProps): ReactNode => {
  const { value, onChange, disabled, id } = props
  const choice = { value, onChange, disabled, id }
  switch (control) {
    case 'voice':
      return <VoiceInputField {...props} />
    case 'other':
      return <OtherCommandField {...props} />
    case 'hotkey':
      return <HotkeyNameField {...props} />
    case 'expression':
      return <ExpressionField {...choice} />
    case 'head':
      return <HeadMovementField {...choice} />
    case 'external_keyboard':
      return <ExternalKeyField {...choice} />
    case 'tilt':
    case 'motion':
      return <MotionField {...choice} />
    case 'spoken':
      return <TalkbackField value={value} onChange={onChange} disabled={disabled} />
    default:
      return null
  }
}

import { useState } from 'react'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import {
  Align,
  Center,
  Checkbox,
  ChoicesField,
  DateTimeField,
  DescriptionField,
  DuplicableTextField,
  FormGroup,
  InlineInputRow,
  InputContainer,
  NumberField,
  OptionCards,
  OptionStrip,
  RadioCardGroup,
  RadioGroup,
  SensitivitySlider,
  Slider,
  SliderPercentage,
  StyledTextField,
  Switch,
  WarningTextField,
} from '#renderer/design-system/fields'
import { Icon, type IconName } from '#renderer/design-system/icons'
import { Select } from '#renderer/design-system/kit'
import { useSampleTexts } from '#renderer/testing'

const Form = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(20rem, 100%), 1fr));
  gap: 1.5rem;
  align-items: start;
  width: 100%;
`

export const TextFields = () => {
  const { name, title, sentence, longAction } = useSampleTexts()
  const [text, setText] = useState('')
  const field = {
    value: text,
    onChange: ({ target }: { target: { value: string } }) => setText(target.value),
  }
  return (
    <Form>
      <StyledTextField fullWidth label={name} placeholder={title} helperText={sentence} {...field} />
      <StyledTextField fullWidth label={longAction} defaultValue={title} />
      <StyledTextField fullWidth label={name} defaultValue={title} error helperText={sentence} />
      <StyledTextField fullWidth label={name} defaultValue={title} disabled />
      <StyledTextField
        fullWidth
        size="small"
        aria-label={name}
        defaultValue={title}
        startAdornment={<Icon name="edit" />}
      />
      <StyledTextField fullWidth multiline minRows={2} maxRows={6} label={name} defaultValue={sentence} />
    </Form>
  )
}

export const OtherTextFields = () => {
  const { name, title, sentence, action } = useSampleTexts()
  const [description, setDescription] = useState('')
  return (
    <Form>
      <WarningTextField
        label={name}
        value={title}
        hasError
        helperTextMessageOnError={sentence}
        onChange={() => {}}
      />
      <WarningTextField label={name} value={title} helperTextSuccess={sentence} onChange={() => {}} />
      <DuplicableTextField
        inputLabel={name}
        value="https://example.com/p/7c41"
        readOnly
        actionLabel={action}
      />
      <DescriptionField value={description} onUpdate={(_, text) => setDescription(text)} />
    </Form>
  )
}

export const Selects = () => {
  const { topics, name } = useSampleTexts()
  const [value, setValue] = useState<IconName | null>('keyboard')
  const options = topics.map(({ icon, title }) => ({ value: icon, label: title }))
  return (
    <>
      <Select aria-label={name} options={options} value={value} onChange={setValue} />
      <Select aria-label={name} options={options} size="small" />
      <Select aria-label={name} options={options} size="small" value="calendar" disabled />
    </>
  )
}

export const Switches = () => {
  const { topics, name, longAction } = useSampleTexts()
  const [isOn, setIsOn] = useState(true)
  return (
    <FormGroup>
      <Switch checked={isOn} onChange={({ target }) => setIsOn(target.checked)}>
        {topics[0].title}
      </Switch>
      <Switch>{longAction}</Switch>
      <Switch defaultChecked disabled>
        {topics[1].title}
      </Switch>
      <Switch disabled aria-label={name} />
    </FormGroup>
  )
}

export const Checkboxes = () => {
  const { topics, longAction } = useSampleTexts()
  return (
    <FormGroup>
      <Checkbox defaultChecked>{topics[0].title}</Checkbox>
      <Checkbox>{longAction}</Checkbox>
      <Checkbox indeterminate>{topics[1].title}</Checkbox>
      <Checkbox defaultChecked disabled>
        {topics[2].title}
      </Checkbox>
    </FormGroup>
  )
}

export const Sliders = () => {
  const { name } = useSampleTexts()
  const [value, setValue] = useState(40)
  const marks = [0, 50, 100].map((value) => ({ value, label: `${value}%` }))
  return (
    <Form>
      <Center>
        <SliderPercentage>{value}%</SliderPercentage>
        <SensitivitySlider aria-label={name} value={value} onChange={setValue} />
      </Center>
      <Align>
        <Slider aria-label={name} value={value} onChange={setValue} step={10} marks size="small" />
        <Slider aria-label={name} value={value} onChange={setValue} step={10} marks={marks} />
        <Slider aria-label={name} value={70} disabled />
      </Align>
    </Form>
  )
}

export const Rows = () => {
  const { name, title, action } = useSampleTexts()
  return (
    <Align>
      <InputContainer>
        <StyledTextField fullWidth label={name} defaultValue={title} />
      </InputContainer>
      <InlineInputRow>
        <StyledTextField label={name} defaultValue={title} />
        <StyledTextField label={name} defaultValue={title} />
        <Button $color="secondary">{action}</Button>
      </InlineInputRow>
    </Align>
  )
}

const useOptions = () => {
  const { topics, paragraph } = useSampleTexts()
  const [first, second, third] = topics
  return [
    { id: '1', label: first.title, description: first.text, icon: first.icon },
    { id: '2', label: second.title, description: paragraph, icon: second.icon },
    { id: '3', label: third.title, description: third.text },
  ]
}

export const OneOfSeveralCards = () => {
  const { title, sentence } = useSampleTexts()
  return (
    <RadioCardGroup title={title} description={sentence} options={useOptions()} defaultSelectedIds={['2']} />
  )
}

export const AnyOfSeveralCards = () => {
  const { title } = useSampleTexts()
  return (
    <RadioCardGroup
      title={title}
      multiSelect
      staggeredReveal
      options={useOptions()}
      defaultSelectedIds={['1', '3']}
    />
  )
}

export const SeveralChoices = () => {
  const { topics, name, title, longAction } = useSampleTexts()
  const options = topics.map(({ title }) => ({ value: title, label: title }))
  const [values, setValues] = useState(options.slice(1, 3).map(({ value }) => value))
  const field = { options, values, onChange: setValues, placeholder: title }
  return (
    <Form>
      <ChoicesField {...field} label={name} />
      <ChoicesField {...field} label={longAction} takesOthers />
      <ChoicesField {...field} label={name} disabled />
    </Form>
  )
}

export const OneOfSeveralWords = () => {
  const { topics, name, longAction } = useSampleTexts()
  const options = topics.slice(0, 3).map(({ icon, title }) => ({ value: icon, label: title }))
  const [value, setValue] = useState<IconName | null>(null)
  return (
    <Form>
      <RadioGroup label={name} options={options} value={value} onChange={setValue} />
      <RadioGroup row label={longAction} options={options} value="keyboard" onChange={setValue} disabled />
    </Form>
  )
}

export const OneOfAFewWays = () => {
  const { topics, name, longAction } = useSampleTexts()
  const options = topics.slice(0, 3).map(({ icon, title, text }, index) => ({
    value: icon,
    label: title,
    description: text,
    ...(index > 0 && { icon }),
  }))
  const [value, setValue] = useState<string>('dictationOn')
  const both = { label: name, value, onChange: setValue }
  return (
    <Form>
      <OptionCards {...both} options={options} />
      <OptionCards {...both} label={longAction} options={options} disabled />
      <OptionStrip {...both} options={options} />
      <OptionStrip {...both} label={longAction} options={options} disabled />
    </Form>
  )
}

export const NumbersAndMoments = () => {
  const { name, longAction, status } = useSampleTexts()
  const [number, setNumber] = useState(20)
  const [moment, setMoment] = useState<Date | null>(new Date('2030-03-05T14:30:00'))
  return (
    <Form>
      <NumberField fullWidth label={name} min={0} value={number} onChange={setNumber} endAdornment="px" />
      <DateTimeField label={status} value={moment} onChange={setMoment} />
      <DateTimeField label={longAction} value={null} onChange={setMoment} disabled />
    </Form>
  )
}

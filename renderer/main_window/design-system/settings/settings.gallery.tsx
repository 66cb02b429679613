import { useState } from 'react'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import {
  DefinitionSettingsRow,
  EditableTextSettingsRow,
  SelectSettingsRow,
  SettingsGroup,
  SettingsRow,
  SliderSettingsRow,
  SwitchSettingsRow,
  TextSettingsRow,
} from '#renderer/design-system/settings'
import { TinyButton } from '#renderer/design-system/tiny'
import { useSampleTexts } from '#renderer/testing'

const Page = styled.div`
  width: 44rem;
`

/** Rows translate their keys, so these are of real texts. */
const settings = {
  dictation: { labelKey: 'common:dictation.title', descriptionKey: 'common:dictation.description' },
  talkback: { labelKey: 'common:talkback.title', descriptionKey: undefined },
  voice: { labelKey: 'common:voice.titlePlural', descriptionKey: 'common:voice.description' },
  head: { labelKey: 'common:head.titlePlural', descriptionKey: 'common:head.description' },
  motion: { labelKey: 'common:motion.titlePlural', descriptionKey: undefined },
  keys: { labelKey: 'common:keys.titlePlural', descriptionKey: 'common:keys.description' },
  expression: { labelKey: 'common:expression.titlePlural', descriptionKey: 'common:expression.description' },
}
const setting = (id: keyof typeof settings) => ({ id: `gallery-${id}`, ...settings[id] })

export const WithControls = () => {
  const [isOn, setIsOn] = useState(true)
  const [level, setLevel] = useState(40)
  const [text, setText] = useState('')
  const [choice, setChoice] = useState<string | null>(null)
  const options = [
    { value: 'save', labelKey: 'common:save' },
    { value: 'cancel', labelKey: 'common:cancel' },
  ]
  return (
    <Page>
      <SwitchSettingsRow definition={setting('dictation')} value={isOn} onChange={setIsOn} />
      <SwitchSettingsRow thin definition={setting('talkback')} onChange={setIsOn} />
      <SelectSettingsRow
        definition={setting('voice')}
        value={choice}
        onChange={setChoice}
        options={options}
      />
      <SliderSettingsRow
        definition={setting('head')}
        value={level}
        onChange={setLevel}
        config={{ step: 10 }}
      />
      <SliderSettingsRow
        definition={setting('motion')}
        value={level / 100}
        onChange={(value) => setLevel(value * 100)}
        config={{
          transformValue: (value) => value * 100,
          transformOutput: (position) => position / 100,
          formatLabel: (position) => `${position} / 100`,
          hideMarks: true,
        }}
      />
      <EditableTextSettingsRow definition={setting('keys')} value={text} onChange={setText} />
      <TextSettingsRow
        definition={setting('expression')}
        value={text}
        onChange={setText}
        config={{ multiline: true, minRows: 2, maxRows: 5, placeholderKey: 'common:description' }}
      />
    </Page>
  )
}

export const OfTheirOwn = () => {
  const { title, sentence, name, action } = useSampleTexts()
  return (
    <Page>
      <SettingsRow
        title={title}
        titleSubtext={name}
        description={sentence}
        prefixComponent={<Icon name="keyboard" size={1.5} />}
        suffixComponent={<TinyButton title={name} icon="repeat" />}
      >
        <Button $color="secondary" $size="small">
          {action}
        </Button>
      </SettingsRow>
      <SettingsRow wrap title={title} description={sentence}>
        <Button $color="context" $size="large">
          {action}
        </Button>
      </SettingsRow>
      <DefinitionSettingsRow definition={setting('head')}>
        <Button $color="simple" $size="small">
          {action}
        </Button>
      </DefinitionSettingsRow>
    </Page>
  )
}

export const OnOneGround = () => {
  const [isOn, setIsOn] = useState(true)
  const [level, setLevel] = useState(40)
  const options = [{ value: 'save', labelKey: 'common:save' }]
  return (
    <Page>
      <SettingsGroup>
        <SwitchSettingsRow definition={setting('dictation')} value={isOn} onChange={setIsOn} />
        <SelectSettingsRow definition={setting('voice')} value="save" onChange={() => {}} options={options} />
        <SliderSettingsRow
          definition={setting('head')}
          value={level}
          onChange={setLevel}
          config={{ step: 10 }}
        />
      </SettingsGroup>
    </Page>
  )
}

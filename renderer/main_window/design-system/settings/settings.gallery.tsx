import { useState } from 'react'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import {
  DefinitionSettingsRow,
  EditableTextSettingsRow,
  SelectSettingsRow,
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

/** Keys that have a text, since rows translate theirs. */
const setting = (id: string) => ({
  id: `gallery-${id}`,
  labelKey: 'common:wifi.disconnected',
  descriptionKey: 'common:wifi.description',
})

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
      <SwitchSettingsRow definition={setting('switch')} value={isOn} onChange={setIsOn} />
      <SwitchSettingsRow
        thin
        definition={{ ...setting('thin'), descriptionKey: undefined }}
        onChange={setIsOn}
      />
      <SelectSettingsRow
        definition={setting('select')}
        value={choice}
        onChange={setChoice}
        options={options}
      />
      <SliderSettingsRow
        definition={setting('slider')}
        value={level}
        onChange={setLevel}
        config={{ step: 10 }}
      />
      <SliderSettingsRow
        definition={{ ...setting('formatted'), descriptionKey: undefined }}
        value={level / 100}
        onChange={(value) => setLevel(value * 100)}
        config={{
          transformValue: (value) => value * 100,
          transformOutput: (position) => position / 100,
          formatLabel: (position) => `${position} / 100`,
          hideMarks: true,
        }}
      />
      <EditableTextSettingsRow definition={setting('name')} value={text} onChange={setText} />
      <TextSettingsRow
        definition={setting('text')}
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
      <DefinitionSettingsRow definition={setting('own')}>
        <Button $color="simple" $size="small">
          {action}
        </Button>
      </DefinitionSettingsRow>
    </Page>
  )
}

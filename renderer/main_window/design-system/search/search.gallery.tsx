import { useState } from 'react'
import { styled } from 'styled-components'
import { SearchAutocomplete, SearchInput } from '#renderer/design-system/search'
import { useSampleTexts } from '#renderer/testing'

const Column = styled.div`
  display: grid;
  gap: 1rem;
  width: 22rem;
`

export const Filters = () => {
  const { name, longAction } = useSampleTexts()
  const [text, setText] = useState('')
  const field = {
    value: text,
    onChange: ({ target }: { target: { value: string } }) => setText(target.value),
    onClear: () => setText(''),
  }
  return (
    <Column>
      <SearchInput {...field} />
      <SearchInput {...field} label={name} showClearButton />
      <SearchInput value={longAction} onChange={() => {}} onClear={() => {}} icon="keyboard" size="small" />
    </Column>
  )
}

const things = ['Desk', 'Lamp', 'Laptop', 'Chair', 'Window', 'Keyboard', 'Microphone', 'Camera', 'Headphones']

export const Suggestions = () => {
  const { name, sentence } = useSampleTexts()
  const [value, setValue] = useState<string | null>('Lamp')
  return (
    <Column>
      <SearchAutocomplete inputLabel={name} searchHaystack={things} value={value} onChange={setValue} />
      <SearchAutocomplete
        inputLabel={name}
        searchHaystack={things}
        value={value}
        onChange={setValue}
        freeSolo={false}
        includeInputInList={false}
        noOptionsText={sentence}
      />
      <SearchAutocomplete
        inputLabel={name}
        searchHaystack={things}
        value={value}
        onChange={setValue}
        disabled
      />
    </Column>
  )
}

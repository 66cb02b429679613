import { styled } from 'styled-components'
import * as type from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Rows = styled.div`
  display: grid;
  gap: 0.75rem;
  width: 100%;
`

const textLooks = Object.entries(type).filter(([name]) => !/^(Mixin|TextSize|VisuallyHidden)/.test(name)) as [
  string,
  typeof type.BodyMedium,
][]

const looksOf = (pattern: RegExp) => () => {
  const { title } = useSampleTexts()
  return (
    <Rows>
      {textLooks
        .filter(([name]) => pattern.test(name))
        .map(([name, Text]) => (
          <Text key={name} as="p" style={{ margin: 0 }}>
            {title} · {name}
          </Text>
        ))}
    </Rows>
  )
}

export const Display = looksOf(/Display/)
export const Title = looksOf(/^Title/)
export const Body = looksOf(/^Body/)
export const Label = looksOf(/^Label/)
export const Light = looksOf(/^Light/)
export const Special = looksOf(/^(Subtitle|Command|Chip|Panel)/)

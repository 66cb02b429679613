import { styled } from 'styled-components'
import { FieldName, OptionCards } from '#renderer/design-system/fields'

/** Two fields side by side, where there is room. */
export const Two = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(15rem, 100%), 1fr));
  gap: 1.25rem 1rem;
`

interface ChoiceProps<Value extends string> {
  label: string
  options: readonly { value: Value; label: string; description?: string }[]
  value: Value
  onChange(value: Value): void
}

/** A field that is answered by choosing. */
export const Choice = <Value extends string>(props: ChoiceProps<Value>) => (
  <div>
    <FieldName as="div">{props.label}</FieldName>
    <OptionCards {...props} />
  </div>
)

import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import {
  TinyButton,
  TinyButtonWrapper,
  TinyIconButton,
  TinyLabel,
  TinyMetric,
  TinySection,
  TinyValue,
  ToolButton,
} from '#renderer/design-system/tiny'
import { useSampleTexts } from '#renderer/testing'

const variants = [
  'primary',
  'secondary',
  'accent',
  'accent_2',
  'success',
  'error',
  'diminished',
  'diminished_accent',
  'diminished_error',
  'diminished_success',
  'text',
  'underline_text',
  'underline_diminished',
] as const

const Column = styled.div`
  width: 100%;
`

export const Buttons = () =>
  variants.map((variant) => <TinyButton key={variant} variant={variant} title={variant} icon="sync" />)

export const ButtonStates = () => {
  const { name, longAction } = useSampleTexts()
  return (
    <TinyButtonWrapper>
      <TinyButton title={name} value={0} variant="primary" endIcon="expandArrow" aria-expanded={false} />
      <TinyButton title={name} hideLabel icon="expandArrow" variant="accent" />
      <TinyButton title={name} variant="secondary" borderRadius="pill" tooltip={longAction} icon="help" />
      <TinyButton title={name} variant="primary" icon="sync" disabled />
      <TinyButton title="example.com" variant="underline_text" href="https://example.com" />
      <TinyButton title={longAction} variant="underline_diminished" to="/" endIcon="forward" />
    </TinyButtonWrapper>
  )
}

export const IconButtons = () => {
  const { action } = useSampleTexts()
  return (
    <>
      {variants.map((variant) => (
        <TinyIconButton key={variant} variant={variant} icon="edit" label={action} tooltip={action} />
      ))}
      <TinyIconButton icon="star" iconWeight="fill" label={action} aria-pressed />
      <TinyIconButton icon="star" label={action} aria-pressed disabled />
      <TinyIconButton icon="star" label={action} disabled />
    </>
  )
}

export const Labels = () =>
  variants.map((variant) => <TinyLabel key={variant} variant={variant} title={variant} icon="check" />)

export const Values = () => {
  const { name, sentence } = useSampleTexts()
  return (
    <>
      <TinyValue title={name} value="30. 12. 2026" icon="calendar" />
      <TinyValue title={name} value="30. 12. 2026" icon="calendar" variant="primary" />
      <TinyValue title={name} value="4.2 GB" hideLabel icon="download" />
      <TinyLabel title={name} value={3} variant="accent_2" tooltip={sentence} />
      <TinyMetric title={name} value={12} icon="tools" />
    </>
  )
}

export const Tools = () => {
  const { action, name } = useSampleTexts()
  return (
    <>
      <ToolButton icon="edit" label={action} tooltip={action} />
      <ToolButton icon="star" label={name} aria-pressed />
      <ToolButton icon="delete" label={name} disabled />
    </>
  )
}

export const Sections = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <Column>
      <TinySection title={title} icon="tools" description={sentence}>
        <TinyButton title={action} icon="plus" variant="diminished_accent" />
      </TinySection>
      <TinySection title={title} prefixElement={<Icon name="command" size={2.25} />} description={sentence} />
      <TinySection title={title} size="small" rail>
        <TinyMetric title="" value={12} />
      </TinySection>
    </Column>
  )
}

import {
  Button,
  EasyButton,
  IconButton,
  PlainIconButton,
  PrevNextButtons,
  ProfileHeadingButton,
  QuickButton,
  RemoveButton,
} from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { DisplaySmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const colors = [
  'primary',
  'secondary',
  'simple',
  'accent',
  'solidAccent',
  'context',
  'quick',
  'subsection',
  'control',
  'negative',
  'danger',
  'text',
] as const
const sizes = ['xsmall', 'small', 'medium', 'large', 'quick'] as const

export const Colours = () =>
  colors.map(($color) => (
    <Button key={$color} $color={$color}>
      {$color}
    </Button>
  ))

export const WithIcons = () =>
  colors.map(($color) => (
    <Button key={$color} $color={$color} startIcon="plus">
      {$color}
    </Button>
  ))

export const Sizes = () =>
  sizes.map(($size) => (
    <Button key={$size} $color="secondary" $size={$size} startIcon="microphone" iconSize={1.25}>
      {$size}
    </Button>
  ))

export const Disabled = () =>
  colors.map(($color) => (
    <Button key={$color} $color={$color} startIcon="plus" disabled>
      {$color}
    </Button>
  ))

export const AsLinks = () => (
  <>
    <Button $color="secondary" href="https://example.com" target="_blank">
      example.com
    </Button>
    <Button $color="text" href="https://example.com" target="_blank">
      example.com
    </Button>
    <Button $color="context" to="/" endIcon="forward">
      Home
    </Button>
    <Button $color="secondary" to="/" disabled>
      Nowhere
    </Button>
  </>
)

export const LongTexts = () => {
  const { longAction, action } = useSampleTexts()
  return (
    <div style={{ width: '18rem', display: 'grid', gap: '1rem' }}>
      <Button startIcon="plus">{longAction}</Button>
      <Button $color="solidAccent" $dashed startIcon="plus">
        {longAction}
      </Button>
      <Button $color="secondary" $pill endIcon="forward">
        {action}
      </Button>
      <Button $color="text" endIcon="forward">
        {longAction}
      </Button>
    </div>
  )
}

export const IconsOnly = () => {
  const { action } = useSampleTexts()
  return (
    <>
      <QuickButton label={action} startIcon="edit" />
      <QuickButton label={action} startIcon="edit" $color="primary" circle />
      <QuickButton label={action} startIcon="edit" $color="simple" hideBorder />
      <QuickButton label={action} startIcon="edit" disabled />
      <IconButton>{action}</IconButton>
      <IconButton disabled>{action}</IconButton>
      <PlainIconButton aria-label={action}>
        <Icon name="sidebar" size={1.5} />
      </PlainIconButton>
    </>
  )
}

export const EasyToHit = () => {
  const { action, longAction } = useSampleTexts()
  return (
    <>
      <EasyButton startIcon="edit">{action}</EasyButton>
      <EasyButton $color="secondary">{action}</EasyButton>
      <EasyButton disabled>{action}</EasyButton>
      <RemoveButton startIcon="delete">{longAction}</RemoveButton>
      <RemoveButton startIcon="delete" disabled>
        {action}
      </RemoveButton>
    </>
  )
}

export const PreviousAndNext = () => (
  <PrevNextButtons onPrevious={() => {}} onNext={() => {}} disablePrevious />
)

export const InAHeading = () => {
  const { title, action } = useSampleTexts()
  return (
    <DisplaySmall as="h3" style={{ width: '100%' }}>
      {title}
      <ProfileHeadingButton $color="context">{action}</ProfileHeadingButton>
    </DisplaySmall>
  )
}

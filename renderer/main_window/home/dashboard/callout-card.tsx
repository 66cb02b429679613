import { useId, useRef } from 'react'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { FeatureCard } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { ToolButton } from '#renderer/design-system/tiny'
import { LightSmall } from '#renderer/design-system/type'
import type { IconName } from '#shared/theme'

const Row = styled(FeatureCard)`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.75rem;
  max-width: none;
  padding: 0.75rem 1rem;
`

const Texts = styled.div`
  flex: 1 1 14rem;
  min-width: 0;
`

const Title = styled.h2`
  margin: 0;
  font-size: 0.9375rem;
  font-weight: 600;
`

const Description = styled(LightSmall)`
  font-size: 0.8125rem;
  text-wrap: pretty;
`

interface CalloutCardProps {
  /** Of its button. */
  id: string
  icon: IconName
  accentColor: string
  title: string
  description: string
  actionLabel: string
  onAction(): void
  /** With it, people can decline. */
  dismiss?: { readonly label: string; onDismiss(): void }
}

/** Tells people in one row of something that they could try. */
export const CalloutCard = ({
  id,
  icon,
  accentColor,
  title,
  description,
  actionLabel,
  onAction,
  dismiss,
}: CalloutCardProps) => {
  const titleId = useId()
  const action = useRef<HTMLButtonElement>(null)
  const decline = () => {
    // The button that has the keyboard goes away.
    action.current?.focus()
    dismiss?.onDismiss()
  }
  return (
    <Row as="section" aria-labelledby={titleId} $accent={accentColor}>
      <Icon name={icon} size={1.5} color={accentColor} />
      <Texts>
        <Title id={titleId}>{title}</Title>
        <Description>{description}</Description>
      </Texts>
      <EasyButton ref={action} id={id} $color="primary" onClick={onAction}>
        {actionLabel}
      </EasyButton>
      {dismiss && (
        <ToolButton
          icon="close"
          label={dismiss.label}
          tooltip={dismiss.label}
          variant="diminished"
          onClick={decline}
        />
      )}
    </Row>
  )
}

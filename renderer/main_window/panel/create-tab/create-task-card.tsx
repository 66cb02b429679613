import { type ComponentProps, useId } from 'react'
import { styled } from 'styled-components'
import { MixinCardButton } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { PanelActionDescription, PanelActionLabel } from '#renderer/design-system/type'
import { borderRadius, type IconName } from '#shared/theme'

const Card = styled.button`
  ${MixinCardButton}
  min-height: 4rem;
  padding: 0.625rem 0.75rem;
  border-radius: ${borderRadius.card};

  &[aria-pressed='true'] {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[aria-pressed='true'] {
    border-color: ${({ theme }) => theme.color.accent};
  }
`

const Badge = styled.span`
  display: grid;
  flex-shrink: 0;
  place-items: center;
  width: 2.5rem;
  height: 2.5rem;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.tint};
  color: ${({ theme }) => theme.color.textBody};

  [aria-pressed='true'] > & {
    background: ${({ theme }) => theme.color.accent};
    color: ${({ theme }) => theme.color.background};
  }
`

const Texts = styled.span`
  display: flex;
  flex: 1;
  flex-direction: column;
  gap: 0.125rem;
  min-width: 0;
  overflow-wrap: break-word;
`

/** Tells which card is chosen to those who don't see its colour. */
const EndMark = styled(Icon)`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.accent};
  opacity: 0;

  button:hover > & {
    opacity: 0.35;
  }

  button[aria-pressed='true'] > & {
    opacity: 1;
  }
`

interface CreateTaskCardProps extends Omit<ComponentProps<'button'>, 'title'> {
  title: string
  description: string
  icon: IconName
  active?: boolean
}

export const CreateTaskCard = ({
  title,
  description,
  icon,
  active = false,
  ...rest
}: CreateTaskCardProps) => {
  const titleId = useId()
  const descriptionId = `${titleId}-description`
  return (
    <Card
      type="button"
      {...rest}
      aria-pressed={active}
      aria-labelledby={titleId}
      aria-describedby={descriptionId}
    >
      <Badge>
        <Icon name={icon} size={1.25} />
      </Badge>
      <Texts>
        <PanelActionLabel id={titleId}>{title}</PanelActionLabel>
        <PanelActionDescription id={descriptionId}>{description}</PanelActionDescription>
      </Texts>
      <EndMark name="circleFilled" size={0.9375} />
    </Card>
  )
}

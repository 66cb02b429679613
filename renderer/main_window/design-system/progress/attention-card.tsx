import { HandPalmIcon } from '@phosphor-icons/react/dist/csr/HandPalm'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { css, type DefaultTheme, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinCardButton } from '../base/mixins.ts'
import { Button } from '../buttons/index.ts'
import { Icon } from '../icons/index.ts'

/** How much is at stake. */
export type Weight = 'calm' | 'caution' | 'danger'

const inkOf = ({ color }: DefaultTheme, weight: Weight) =>
  ({ calm: color.link, caution: color.warning, danger: color.danger })[weight]

const Card = styled.section<{ $weight: Weight }>`
  display: flex;
  flex-direction: column;
  padding: 0 2px 2px;
  border-radius: ${borderRadius.choice};
  background: ${({ theme, $weight }) => inkOf(theme, $weight)};
  /* The panel's head stays in front of what scrolls. */
  scroll-margin: 4rem 0 0.5rem;

  &&:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }
`

const Band = styled.header`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  min-height: 2.5rem;
  padding: 0.375rem 0.75rem;
  color: ${({ theme }) => theme.button.accent.text};
  font-size: 0.875rem;
  font-weight: 600;
  line-height: 1.35;

  & > :first-child {
    flex-shrink: 0;
  }
`

const Body = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  padding: 0.875rem 0.75rem 0.75rem;
  border-radius: 0 0 calc(${borderRadius.choice} - 2px) calc(${borderRadius.choice} - 2px);
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
`

interface AttentionCardProps {
  /** Decides the one colour of the card. */
  weight?: Weight
  /** Says that the person is needed. */
  title: string
  children: ReactNode
}

/** Something waits for the person: a question, or consent. It stands above everything else, and nothing looks like it. */
export const AttentionCard = ({ weight = 'calm', title, children }: AttentionCardProps) => {
  const id = useId()
  return (
    // Whoever comes to the card with the keyboard and can't see it hears all of it.
    <Card $weight={weight} role="group" aria-label={title} aria-describedby={id} tabIndex={-1}>
      <Band>
        <HandPalmIcon width="1.25rem" height="1.25rem" weight="bold" aria-hidden />
        {/* People who don't see the card hear of it. */}
        <span role="alert">{title}</span>
      </Band>
      <Body id={id}>{children}</Body>
    </Card>
  )
}

/** Two halves with room between them, so that nobody hits the wrong one; a single button stands where the second would. */
export const AttentionButtons = styled.div`
  display: grid;
  grid-template-columns: repeat(2, minmax(0, 1fr));
  gap: 0.75rem;

  & > * {
    width: 100%;
    min-height: 2.75rem;
  }

  & > :only-child {
    grid-column: 2;
  }
`

/** Says yes in the colour of what it does, so that nobody takes it for the usual "go on". */
export const ConsentButton = styled(Button)<{ $weight: Weight }>`
  ${({ theme, $weight, disabled }) =>
    $weight !== 'calm' &&
    !disabled &&
    css`
      &&,
      &&:hover {
        border-color: ${inkOf(theme, $weight)};
        background: ${inkOf(theme, $weight)};
        color: ${theme.button.accent.text};
      }
    `}
`

const Answer = styled.button`
  ${MixinCardButton}
  justify-content: space-between;
  border: 1px solid ${({ theme }) => theme.input.border};
  background: ${({ theme }) => theme.input.background};
  font-size: 0.875rem;
  line-height: 1.4;

  &[aria-pressed='true'] {
    border-color: ${({ theme }) => theme.color.link};
    background: ${({ theme }) => theme.color.accentCard};
    box-shadow: 0 0 0 1px ${({ theme }) => theme.color.link};
    font-weight: 500;
  }
`

interface AnswerButtonProps extends ComponentProps<'button'> {
  isChosen: boolean
}

/** A button with one of several answers. It is as wide as the card: head and eyes hit it without aiming. */
export const AnswerButton = ({ isChosen, children, ...rest }: AnswerButtonProps) => (
  <Answer type="button" {...rest} aria-pressed={isChosen}>
    <span>{children}</span>
    {isChosen && <Icon name="check" weight="bold" />}
  </Answer>
)

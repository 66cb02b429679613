import { type ComponentProps, type ReactNode, useId } from 'react'
import { css, type DefaultTheme, styled, useTheme } from 'styled-components'
import { transition } from '#shared/theme'
import { MixinCardButton } from '../base/mixins.ts'
import { BodyXSmall, TitleXSmall } from '../type/index.ts'

/** As many columns as fit, each at least `$minWidth` wide, sharing the rest equally. */
export const CardGrid = styled.div<{ $minWidth: string }>`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(${({ $minWidth }) => $minWidth}, 100%), 1fr));
  gap: 0.5rem;
`

/** In the dark a large bright plane would blind: there the colour only tints it. */
const leadGround = ({ mode, color }: DefaultTheme, accent: string) =>
  mode === 'dark' ? `color-mix(in srgb, ${accent} 30%, ${color.card})` : accent

const Card = styled.button<{ $accent: string; $isLead: boolean }>`
  ${MixinCardButton}
  flex-wrap: wrap;
  align-content: center;
  overflow: hidden;

  &:hover {
    border-color: ${({ $accent }) => $accent};
  }

  ${({ theme, $accent, $isLead }) =>
    $isLead &&
    css`
      border-color: ${$accent};
      background: ${leadGround(theme, $accent)};
      color: ${theme.mode === 'dark' ? theme.color.text : theme.color.background};

      &:hover {
        background: color-mix(in srgb, ${leadGround(theme, $accent)} 88%, ${theme.color.text});
      }
    `}

  @media (prefers-reduced-motion: no-preference) {
    transition:
      background-color ${transition.default},
      border-color ${transition.default};
  }
`

const Picture = styled.span<{ $color?: string }>`
  display: inline-flex;
  flex-shrink: 0;
  color: ${({ $color }) => $color};
`

/** Below the picture where their longest word wouldn't fit beside it. */
const Words = styled.span`
  display: flex;
  flex: 1 1 min-content;
  flex-direction: column;
  min-width: 0;
  overflow-wrap: break-word;
  hyphens: auto;
`

const Title = styled(TitleXSmall).attrs({ as: 'span' })<{ $isLead: boolean }>`
  ${({ $isLead }) => $isLead && 'font-size: 1.125rem;'}
`

const Description = styled(BodyXSmall).attrs({ as: 'span' })<{ $isLead: boolean }>`
  color: ${({ theme, $isLead }) => ($isLead ? 'inherit' : theme.color.textBodyLight)};
`

interface LaunchCardBaseProps extends Omit<ComponentProps<'button'>, 'title' | 'children'> {
  /** An icon, in the colour of the card's section. */
  picture: ReactNode
  title: ReactNode
  description?: ReactNode
  /** The colour of the section that the card belongs to. */
  accent: string
  /** Filled with that colour: the one thing to begin with. */
  isLead?: boolean
}

/** A button that starts something, with a picture and a few words. What it holds is cut at its edge. */
export const LaunchCardBase = ({
  picture,
  title,
  description,
  accent,
  isLead = false,
  ...rest
}: LaunchCardBaseProps) => {
  const { mode } = useTheme()
  const titleId = useId()
  const descriptionId = `${titleId}-description`
  return (
    <Card
      type="button"
      {...rest}
      $accent={accent}
      $isLead={isLead}
      aria-labelledby={titleId}
      aria-describedby={description ? descriptionId : undefined}
    >
      <Picture $color={isLead && mode === 'light' ? undefined : accent}>{picture}</Picture>
      <Words>
        <Title id={titleId} $isLead={isLead}>
          {title}
        </Title>
        {description && (
          <Description id={descriptionId} $isLead={isLead}>
            {description}
          </Description>
        )}
      </Words>
    </Card>
  )
}

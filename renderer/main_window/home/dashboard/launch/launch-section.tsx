import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { FeatureCard } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { TinySection } from '#renderer/design-system/tiny'
import { borderRadius, type IconName } from '#shared/theme'

const Block = styled(FeatureCard)`
  max-width: none;
  padding: 1rem;
`

const Header = styled(TinySection)`
  align-self: start;
  margin: 0 0 0.875rem;

  /* Beside descriptions of several lines, the picture stands with the title. */
  & > div {
    align-items: flex-start;
  }
`

const Disc = styled.span<{ $color: string }>`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 2.25rem;
  height: 2.25rem;
  border-radius: ${borderRadius.round};
  background: ${({ $color }) => $color};
  color: ${({ theme }) => theme.color.background};
`

interface LaunchSectionProps {
  title: string
  description: string
  icon: IconName
  accent: string
  /** The cards. */
  children: ReactNode
}

/** A section for one of the things that the panel is for, with ways into it. */
export const LaunchSection = ({ title, description, icon, accent, children }: LaunchSectionProps) => (
  <Block as="section" aria-label={title} $accent={accent}>
    <Header
      forwardedAs="h2"
      title={title}
      description={description}
      prefixElement={
        <Disc $color={accent}>
          <Icon name={icon} size={1.25} />
        </Disc>
      }
    />
    {children}
  </Block>
)

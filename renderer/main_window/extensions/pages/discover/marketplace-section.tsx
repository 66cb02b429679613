import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { EntryCards } from '#renderer/extensions/entries'

const Frame = styled.section`
  & + & {
    margin-top: 1.75rem;
  }
`

const Header = styled.header`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem 1rem;
  min-height: 2.5rem;
  margin-bottom: 0.25rem;
`

const Title = styled.h3`
  margin: 0;
  font-size: 0.9375rem;
  font-weight: 600;
`

interface MarketplaceSectionProps {
  title: string
  /** The page that shows more than these. */
  seeAllTo?: string
  children: ReactNode
}

/** A shelf of what the registry offers. */
export const MarketplaceSection = ({ title, seeAllTo, children }: MarketplaceSectionProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const id = useId()
  return (
    <Frame aria-labelledby={id}>
      <Header>
        <Title id={id}>{title}</Title>
        {seeAllTo && (
          <EasyButton $color="text" endIcon="forward" onClick={() => void navigate(seeAllTo)}>
            {t('common:extensions.discover.viewAll')}
          </EasyButton>
        )}
      </Header>
      <EntryCards $areOffers>{children}</EntryCards>
    </Frame>
  )
}

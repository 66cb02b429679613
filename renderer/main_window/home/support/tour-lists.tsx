import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { ButtonWrap, CardSmallGrid, IconCard } from '#renderer/design-system/cards'
import { usePageDisclosure } from '#renderer/design-system/hooks'
import { ActionRow, RowSheet } from '#renderer/design-system/rows'
import { startHelpTour } from '#renderer/help'
import { useIsRouteRegistered } from '#renderer/navigation'
import { getTourStepsForKey } from '#renderer/tour'
import { exampleTours, TourOrder } from '#shared/tours'
import { MoreButton } from './more-button.tsx'

const INTRODUCTION = '/introduction'

const toursOf = (keys: readonly string[]) => keys.flatMap((key) => getTourStepsForKey(key) ?? [])

const Card = styled(IconCard)`
  width: auto;
  min-height: 0;
`

/** The introduction once more, and the tours of Norvanta itself. */
export const TourCards = () => {
  const { t } = useTranslation()
  const hasIntroduction = useIsRouteRegistered()(INTRODUCTION)
  return (
    <CardSmallGrid $minWidth="20rem">
      {hasIntroduction && (
        <Card name="logo" size={30} heading="h2" title={t('tour:title')} description={t('tour:description')}>
          <ButtonWrap>
            <EasyButton to={INTRODUCTION}>{t('tour:redo')}</EasyButton>
          </ButtonWrap>
        </Card>
      )}
      {toursOf(TourOrder).map(({ key, icon, label, description }) => (
        <Card
          key={key}
          name={icon}
          size={30}
          heading="h2"
          title={<span id={`tour-${key}`}>{t(label)}</span>}
          description={t(description)}
        >
          <ButtonWrap>
            <EasyButton aria-describedby={`tour-${key}`} onClick={() => startHelpTour(key)}>
              {t('tour:tour.startTour')}
            </EasyButton>
          </ButtonWrap>
        </Card>
      ))}
    </CardSmallGrid>
  )
}

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

/** Tours that belong to one example each of what people do with Norvanta. */
export const MoreToursList = () => {
  const { t } = useTranslation()
  const { isOpen, id, toggle } = usePageDisclosure('more tours')
  const tours = toursOf(exampleTours)
  if (tours.length === 0) return null
  return (
    <Column>
      <MoreButton {...toggle} isOpen={isOpen}>
        {t(isOpen ? 'common:knowledge.tours.less' : 'common:knowledge.tours.more', { count: tours.length })}
      </MoreButton>
      {isOpen && (
        <RowSheet id={id}>
          {tours.map(({ key, icon, label, description }) => (
            <ActionRow
              key={key}
              variant="small"
              startIcon={icon}
              endIcon="play"
              iconSize={24}
              title={t(label)}
              description={t(description)}
              onClick={() => startHelpTour(key)}
            />
          ))}
        </RowSheet>
      )}
    </Column>
  )
}

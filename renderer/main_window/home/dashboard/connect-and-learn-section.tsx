import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { SvgNorvy } from '#renderer/design-system/brand'
import { EasyButton } from '#renderer/design-system/buttons'
import { ButtonWrap, CardSmallGrid, ImageCard } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { pageValues } from '#renderer/messaging'
import { useIsRouteRegistered } from '#renderer/navigation'
import type { OutsidePage } from '#shared/config'

interface Way {
  readonly key: string
  /** Outside of the application, if there is such a page. */
  readonly page?: OutsidePage
  /** One of the application's own pages. */
  readonly to?: string
}

const norvy = (size: number) => <SvgNorvy width={size} height={size} />

const cards: readonly {
  readonly name: string
  readonly drawing: ReactNode
  readonly ways: readonly Way[]
}[] = [
  {
    name: 'community',
    drawing: [56, 84, 57].map((size) => <SvgNorvy key={size} width={size} height={size} />),
    ways: [
      { key: 'community.discord', page: 'communityChatUrl' },
      { key: 'community.facebook', page: 'communityGroupUrl' },
    ],
  },
  {
    name: 'resources',
    drawing: (
      <>
        <Icon name="library" size={3} />
        {norvy(84)}
      </>
    ),
    ways: [
      { key: 'resources.guides', page: 'guidesUrl' },
      { key: 'explore', to: '/use-cases' },
    ],
  },
  {
    name: 'feedback',
    drawing: (
      <>
        {norvy(84)}
        <Icon name="chat" size={3} />
      </>
    ),
    ways: [
      { key: 'feedback.bug', page: 'feedbackUrl' },
      { key: 'feedback.feature', page: 'feedbackUrl' },
      { key: 'feedback.contact', page: 'contactUrl' },
    ],
  },
]

/** Where people find others, answers and an open ear. What has no page is left out, and so is a card without any. */
export const ConnectAndLearnSection = () => {
  const { t } = useTranslation()
  const isRegistered = useIsRouteRegistered()
  const { config } = pageValues()
  const reachable = cards
    .map(({ ways, ...card }) => ({
      ...card,
      ways: ways.filter(({ page, to }) => (page ? config[page] : to && isRegistered(to))),
    }))
    .filter(({ ways }) => ways.length > 0)
  if (reachable.length === 0) return null
  return (
    <Section id="community" tabIndex={-1} title={t('common:connectAndLearn')}>
      <CardSmallGrid $minWidth="20rem">
        {reachable.map(({ name, drawing, ways }) => (
          <ImageCard
            key={name}
            drawing={drawing}
            title={t(`common:${name}.title`)}
            description={t(`common:${name}.description`)}
          >
            <ButtonWrap>
              {ways.map(({ key, page, to }) => (
                <EasyButton
                  key={key}
                  {...(page ? { href: config[page], target: '_blank' } : { to })}
                  iconSize={1}
                >
                  {t(`common:${key}`)}
                </EasyButton>
              ))}
            </ButtonWrap>
          </ImageCard>
        ))}
      </CardSmallGrid>
    </Section>
  )
}

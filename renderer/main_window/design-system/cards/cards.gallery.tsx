import type { ReactNode } from 'react'
import { styled, useTheme } from 'styled-components'
import { SvgNorvy } from '#renderer/design-system/brand'
import { Button } from '#renderer/design-system/buttons'
import {
  AccentPageBannerCard,
  ActionCard,
  BannerWrapper,
  ButtonRow,
  ButtonRowCenter,
  ButtonWrap,
  CardFeedbackActionRow,
  CardFooterStack,
  CardGrid,
  CardLarge,
  CardMediaHeader,
  CardMedium,
  CardMediumGrid,
  CardSmallGrid,
  CardStackLayout,
  CardStretchLayout,
  ClickableActionCard,
  EmptyState,
  FeatureCard,
  FeatureItem,
  FeaturesWrap,
  Grid as FixedGrid,
  IconCard,
  IconTileCard,
  IconWrap,
  ImageCard,
  LaunchCardBase,
  MediaCard,
  PrefixedTitleCard,
  ProfileTitleWrap,
  SettingsCard,
  SimpleCardStackWrap,
  StatusCard,
} from '#renderer/design-system/cards'
import { Tag } from '#renderer/design-system/content'
import { Icon } from '#renderer/design-system/icons'
import { TinyButton, TinyLabel } from '#renderer/design-system/tiny'
import { BodySmall, TitleSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Wide = styled.div`
  width: 100%;
`

/** A landscape in a few shapes, for cards that show pictures. */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 200"><path fill="#C2DBE6" d="M0 0h320v200H0z"/><circle cx="240" cy="60" r="26" fill="#FDF3D6"/><path fill="#7AAFC8" d="M0 150l90-80 80 70 50-40 100 70v30H0z"/><path fill="#34738E" d="M0 200v-30l120-30 200 40v20z"/></svg>',
)}`

const LaunchGrid = styled(CardGrid)`
  width: 100%;
`

const Grid = ({ children }: { children: ReactNode }) => <CardSmallGrid>{children}</CardSmallGrid>

export const Catalogue = () => {
  const { topics, paragraph, status } = useSampleTexts()
  const tag = <TinyLabel title={status} variant="primary" />
  const [first, second, third] = topics
  return (
    <Grid>
      <MediaCard title={first.title} description={first.text} name={first.icon} tagRow={tag} />
      <MediaCard title={second.title} description={paragraph} src={picture} descriptionPrefix="Beta">
        <TinyLabel title={status} icon="check" />
      </MediaCard>
      <MediaCard title={third.title} description={paragraph} descriptionLines={2} />
    </Grid>
  )
}

export const Pressable = () => {
  const { topics, name, paragraph, action } = useSampleTexts()
  const [, , , first, second, third] = topics
  const actions = (
    <>
      <TinyButton title={action} icon="plus" variant="primary" />
      <TinyButton title={name} icon="eye" />
    </>
  )
  return (
    <Grid>
      <ClickableActionCard
        title={first.title}
        description={first.text}
        name={first.icon}
        onClick={() => {}}
      />
      <ClickableActionCard
        title={second.title}
        description={paragraph}
        name={second.icon}
        href="#/"
        actions={actions}
      />
      <ClickableActionCard
        title={third.title}
        description={third.text}
        src={picture}
        actionLabel={action}
        actions={actions}
        alwaysShowActions
      />
    </Grid>
  )
}

export const Overview = () => {
  const { topics, name, status, action } = useSampleTexts()
  const [first, second, third, fourth] = topics
  return (
    <Grid>
      <IconCard name={first.icon} title={first.title} description={first.text}>
        <Button $color="context" $size="small">
          {action}
        </Button>
      </IconCard>
      <IconTileCard name={second.icon} title={second.title} description={second.text} />
      <ImageCard src={picture} title={third.title} description={third.text}>
        <ButtonWrap>
          <Button $size="small">{action}</Button>
        </ButtonWrap>
      </ImageCard>
      <ImageCard drawing={<SvgNorvy width={84} height={84} />} title={third.title} description={third.text}>
        <ButtonWrap>
          <Button $color="context" $size="small">
            {action}
          </Button>
        </ButtonWrap>
      </ImageCard>
      <StatusCard title={fourth.title} description={fourth.text} statusText={status}>
        <CardFeedbackActionRow>
          <TinyButton title={action} />
          <TinyButton title={name} />
        </CardFeedbackActionRow>
      </StatusCard>
    </Grid>
  )
}

export const SettingsStack = () => {
  const { topics, paragraph, status, action } = useSampleTexts()
  const [first, second, third] = topics
  return (
    <Wide>
      <SettingsCard name={first.icon} title={first.title} description={paragraph}>
        <ButtonRow>
          <Button $color="secondary" $size="small">
            {action}
          </Button>
        </ButtonRow>
      </SettingsCard>
      <SettingsCard name={second.icon} title={second.title} description={second.text} statusText="Beta" />
      <SettingsCard
        name={third.icon}
        title={third.title}
        description={third.text}
        tagNode={<Tag size="small" label={status} iconName="check" />}
      />
    </Wide>
  )
}

export const Rows = () => {
  const { topics, status } = useSampleTexts()
  const [first, second] = topics
  return (
    <>
      <PrefixedTitleCard
        prefixComponent={<Icon name={first.icon} size={1.5} />}
        title={first.title}
        description={first.text}
      />
      <PrefixedTitleCard title={second.title} description={second.text} statusText={status} />
    </>
  )
}

export const Expanders = () => {
  const { name, title, paragraph } = useSampleTexts()
  return (
    <CardStackLayout>
      <ActionCard
        title={name}
        leftIcons={[{ src: picture, alt: name, tooltip: title }]}
        rightComponent={() => <Icon name="more" size={1.5} />}
      >
        <BodySmall>{paragraph}</BodySmall>
      </ActionCard>
      <ActionCard title={title} startExpanded>
        <BodySmall>{paragraph}</BodySmall>
      </ActionCard>
    </CardStackLayout>
  )
}

const OneCard = ({ topic = 0, children }: { topic?: 0 | 1 | 2; children?: ReactNode }) => {
  const { title, text } = useSampleTexts().topics[topic]
  return (
    <CardMedium>
      <ProfileTitleWrap>
        <TitleSmall as="h3">{title}</TitleSmall>
      </ProfileTitleWrap>
      <BodySmall>{text}</BodySmall>
      {children}
    </CardMedium>
  )
}

export const Frames = () => {
  const { name, sentence, action } = useSampleTexts()
  return (
    <>
      <BannerWrapper>
        <OneCard>
          <ButtonRowCenter>
            <Button $size="small">{action}</Button>
          </ButtonRowCenter>
        </OneCard>
      </BannerWrapper>
      <CardLarge>
        <CardMediaHeader>
          <IconWrap>
            <Icon name="presentationChart" size={64} />
          </IconWrap>
        </CardMediaHeader>
        {[name, action].map((text) => (
          <SimpleCardStackWrap key={text}>{text}</SimpleCardStackWrap>
        ))}
        <CardFooterStack>
          <BodySmall>{sentence}</BodySmall>
        </CardFooterStack>
      </CardLarge>
    </>
  )
}

export const Grids = () => (
  <>
    {[CardMediumGrid, FixedGrid, CardStretchLayout].map((Layout, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: always the same list
      <Wide key={index}>
        <Layout>
          <OneCard />
          <OneCard topic={1} />
          <OneCard topic={2} />
        </Layout>
      </Wide>
    ))}
  </>
)

export const Features = () => {
  const { topics, title, sentence } = useSampleTexts()
  return (
    <FeatureCard $accent="#5B52B5">
      <TitleSmall as="h3">{title}</TitleSmall>
      <BodySmall>{sentence}</BodySmall>
      <FeaturesWrap>
        {topics.map(({ title }) => (
          <FeatureItem key={title}>{title}</FeatureItem>
        ))}
      </FeaturesWrap>
    </FeatureCard>
  )
}

export const NothingYet = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <>
      <EmptyState icon="mail" title={title} description={sentence}>
        <Button startIcon="plus">{action}</Button>
      </EmptyState>
      <EmptyState title={title} />
      <AccentPageBannerCard icon="idea" iconSize={48} title={title} description={sentence} />
    </>
  )
}

export const ToBeginWith = () => {
  const { topics } = useSampleTexts()
  const { color } = useTheme()
  return (
    <LaunchGrid $minWidth="200px">
      {topics.map(({ icon, title, text }, index) => (
        <LaunchCardBase
          key={title}
          accent={color.control}
          isLead={index === 0}
          picture={<Icon name={icon} size={1.5} />}
          title={title}
          description={index < 4 && text}
        />
      ))}
    </LaunchGrid>
  )
}

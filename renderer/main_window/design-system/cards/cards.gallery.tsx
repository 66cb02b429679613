import type { ReactNode } from 'react'
import { styled } from 'styled-components'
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
  ImageCard,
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

const Grid = ({ children }: { children: ReactNode }) => <CardSmallGrid>{children}</CardSmallGrid>

export const Catalogue = () => {
  const { name, sentence, paragraph, action } = useSampleTexts()
  const tag = <TinyLabel title={action} variant="primary" />
  return (
    <Grid>
      <MediaCard title={name} description={sentence} name="mail" tagRow={tag} />
      <MediaCard title={name} description={paragraph} src={picture} descriptionPrefix={name}>
        <TinyLabel title={action} icon="check" />
      </MediaCard>
      <MediaCard title={name} description={paragraph} descriptionLines={2} />
    </Grid>
  )
}

export const Pressable = () => {
  const { name, sentence, paragraph, action } = useSampleTexts()
  const actions = (
    <>
      <TinyButton title={action} icon="plus" variant="primary" />
      <TinyButton title={name} icon="eye" />
    </>
  )
  return (
    <Grid>
      <ClickableActionCard title={name} description={sentence} name="calendar" onClick={() => {}} />
      <ClickableActionCard title={name} description={paragraph} name="globe" href="#/" actions={actions} />
      <ClickableActionCard
        title={name}
        description={sentence}
        src={picture}
        actionLabel={action}
        actions={actions}
        alwaysShowActions
      />
    </Grid>
  )
}

export const Overview = () => {
  const { name, title, sentence, action } = useSampleTexts()
  return (
    <Grid>
      <IconCard name="voice" title={title} description={sentence}>
        <Button $color="context" $size="small">
          {action}
        </Button>
      </IconCard>
      <IconTileCard name="robot" title={name} description={sentence} />
      <ImageCard src={picture} title={title} description={sentence}>
        <ButtonWrap>
          <Button $size="small">{action}</Button>
        </ButtonWrap>
      </ImageCard>
      <StatusCard title={title} description={sentence} statusText={name}>
        <CardFeedbackActionRow>
          <TinyButton title={action} />
          <TinyButton title={name} />
        </CardFeedbackActionRow>
      </StatusCard>
    </Grid>
  )
}

export const SettingsStack = () => {
  const { name, title, sentence, paragraph, action } = useSampleTexts()
  return (
    <Wide>
      <SettingsCard name="user" title={title} description={paragraph}>
        <ButtonRow>
          <Button $color="secondary" $size="small">
            {action}
          </Button>
        </ButtonRow>
      </SettingsCard>
      <SettingsCard name="deviceManager" title={title} description={sentence} statusText={name} />
      <SettingsCard
        name="keyboard"
        title={title}
        description={sentence}
        tagNode={<Tag size="small" label={action} iconName="check" />}
      />
    </Wide>
  )
}

export const Rows = () => {
  const { name, title, sentence } = useSampleTexts()
  return (
    <>
      <PrefixedTitleCard
        prefixComponent={<Icon name="mail" size={1.5} />}
        title={title}
        description={sentence}
      />
      <PrefixedTitleCard title={title} description={sentence} statusText={name} />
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

const OneCard = ({ children }: { children?: ReactNode }) => {
  const { name, sentence } = useSampleTexts()
  return (
    <CardMedium>
      <ProfileTitleWrap>
        <TitleSmall as="h3">{name}</TitleSmall>
      </ProfileTitleWrap>
      <BodySmall>{sentence}</BodySmall>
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
          <Icon name="presentationChart" size={64} />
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
          <OneCard />
          <OneCard />
        </Layout>
      </Wide>
    ))}
  </>
)

export const Features = () => {
  const { name, title, sentence } = useSampleTexts()
  return (
    <FeatureCard $accent="#5B52B5">
      <TitleSmall as="h3">{title}</TitleSmall>
      <BodySmall>{sentence}</BodySmall>
      <FeaturesWrap>
        {[name, title, name, title].map((text, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: always the same list
          <FeatureItem key={index}>{text}</FeatureItem>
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

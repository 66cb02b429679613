import { styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import {
  AlertToast,
  BannerCard,
  ContentNotificationWrap,
  InfoBanner,
  Note,
  Notice,
  NotificationStatusWrap,
  NotificationWrap,
  PermissionNotice,
  SubtitleActionTextButton,
} from '#renderer/design-system/notices'
import { BodyMedium, LightXSmall, TitleXSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const colors = ['default', 'light', 'accent', 'info', 'warning', 'error'] as const

const Stack = styled(ContentNotificationWrap)`
  width: 100%;
`

const Narrow = styled.div`
  display: grid;
  gap: 1rem;
  width: 20rem;
`

export const Banners = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <Stack>
      {colors.map((color) => (
        <BannerCard key={color} color={color} icon="alert" title={title} subtitle={sentence}>
          <Button $size="small" $color="secondary">
            {action}
          </Button>
        </BannerCard>
      ))}
    </Stack>
  )
}

export const BannersInFewWords = () => {
  const { title, sentence, name } = useSampleTexts()
  return (
    <Stack>
      <BannerCard color="warning" title={title} />
      <BannerCard color="accent" icon="idea" title={title} />
      <BannerCard
        title={title}
        subtitle={sentence}
        subtitleAction={<SubtitleActionTextButton>{name}</SubtitleActionTextButton>}
      />
      <BannerCard
        color="info"
        icon="idea"
        title={title}
        subtitle={sentence}
        subtitleAction={<Button $color="text">{name}</Button>}
      />
      <BannerCard borderless color="error" icon="connectionOffline" title={title} subtitle={sentence} />
    </Stack>
  )
}

export const InLittleRoom = () => {
  const { title, paragraph, longAction } = useSampleTexts()
  return (
    <Narrow>
      <BannerCard color="error" icon="connectionOffline" title={title} subtitle={paragraph}>
        <Button $size="small">{longAction}</Button>
      </BannerCard>
      <AlertToast severity="error" message={paragraph} />
    </Narrow>
  )
}

export const InfoBanners = () => {
  const { title, paragraph, action, name } = useSampleTexts()
  return (
    <Stack>
      <InfoBanner title={title} subtitle={paragraph} icon="sparkles" />
      <InfoBanner
        color="accent"
        icon="sparkles"
        title={title}
        subtitle={paragraph}
        subtitleAction={<Button $color="text">{name}</Button>}
      >
        <Button $size="small">{action}</Button>
      </InfoBanner>
    </Stack>
  )
}

export const Toasts = () => {
  const { sentence, title } = useSampleTexts()
  return (
    <Narrow>
      <AlertToast severity="success" message={title} />
      <AlertToast severity="error" message={sentence} />
      <AlertToast severity="warning" message={title} />
      <AlertToast severity="info" message={sentence} />
    </Narrow>
  )
}

export const Notifications = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <Stack>
      {[false, true].map((isRead) => (
        <NotificationWrap key={String(isRead)} data-isread={isRead}>
          <TitleXSmall as="h3">{title}</TitleXSmall>
          <BodyMedium>{sentence}</BodyMedium>
          <NotificationStatusWrap>
            <LightXSmall>30. 12. 2026</LightXSmall>
            <Button $color="text">{action}</Button>
          </NotificationStatusWrap>
        </NotificationWrap>
      ))}
    </Stack>
  )
}

export const MissingPermission = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <Narrow>
      <PermissionNotice icon="cameraOff" errorAlert={title}>
        <p>{sentence}</p>
        <Button $color="secondary">{action}</Button>
      </PermissionNotice>
    </Narrow>
  )
}

export const WhyItWorksLessWell = () => (
  <Narrow>
    <Notice>{useSampleTexts().paragraph}</Notice>
  </Narrow>
)

export const WithWhatCanBeDone = () => {
  const { title, sentence, action } = useSampleTexts()
  return (
    <Stack>
      {(['calm', 'warning', 'error'] as const).map((tone) => (
        <Note key={tone} tone={tone} title={title} end={<EasyButton>{action}</EasyButton>}>
          {sentence}
        </Note>
      ))}
      <Note icon="idea">{sentence}</Note>
    </Stack>
  )
}

import { styled, useTheme } from 'styled-components'
import { Icon } from '../icons/index.ts'
import { BodyMedium, TitleMedium } from '../type/index.ts'
import type { BannerCardProps } from './banner-card.tsx'
import {
  NotificationAccentWrap,
  NotificationContent,
  NotificationSubtitleAction,
} from './notification-styles.ts'

const Column = styled(NotificationAccentWrap)`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  padding: 1.25rem 1.5rem;
`

const Header = styled.div`
  display: flex;
  align-items: center;
  gap: 1rem;
`

const Actions = styled(NotificationContent)`
  align-items: flex-start;
  margin-top: 0.5rem;
`

type InfoBannerProps = Omit<BannerCardProps, 'borderless'>

/** An announcement with room for a few sentences; it needs both a title and a subtitle. */
export const InfoBanner = ({
  color = 'default',
  title,
  subtitle,
  subtitleAction,
  icon,
  children,
  ...rest
}: InfoBannerProps) => {
  const { banner } = useTheme()
  if (!title || !subtitle) return null
  return (
    <Column {...rest} $color={color}>
      <Header>
        {icon && <Icon name={icon} size={1.25} color={banner[color].icon} />}
        <TitleMedium as="h2">{title}</TitleMedium>
      </Header>
      <NotificationSubtitleAction $color={color}>
        <BodyMedium as="span">{subtitle}</BodyMedium>
        {subtitleAction}
      </NotificationSubtitleAction>
      {children && <Actions $color={color}>{children}</Actions>}
    </Column>
  )
}

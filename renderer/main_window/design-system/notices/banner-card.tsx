import type { ComponentProps, ReactNode } from 'react'
import { styled } from 'styled-components'
import type { BannerColor, IconName } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { MixinTypographyBodyXXSmall, TitleXSmall } from '../type/index.ts'
import { AlertAccentWrapper, NotificationContent, NotificationSubtitleAction } from './notification-styles.ts'

const ICON_SIZE = 18

const Ends = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.75rem 1.5rem;
  width: 100%;
`

/** The icon in a column of its own, so that the texts share one edge. */
const Texts = styled.div`
  display: grid;
  grid-template-columns: auto minmax(0, 1fr);
  flex: 1 1 15rem;
  min-width: 0;

  & > :not(span) {
    grid-column: 2;
  }
`

const BannerIcon = styled(Icon)<{ $color: BannerColor }>`
  margin: 0.0625rem 0.625rem 0 0;
  color: ${({ theme, $color }) => theme.banner[$color].icon};
`

const Subtitle = styled(NotificationSubtitleAction)`
  ${MixinTypographyBodyXXSmall}
`

export interface BannerCardProps extends Omit<ComponentProps<'div'>, 'color' | 'title'> {
  color?: BannerColor
  /** Without one the banner shows nothing. */
  title?: string
  subtitle?: ReactNode
  /** Stands after the subtitle, and only with one. */
  subtitleAction?: ReactNode
  icon?: IconName
  /** What can be done about it. */
  children?: ReactNode
  borderless?: boolean
}

/** Tells of a condition that lasts, in the colour of its weight. */
export const BannerCard = ({
  color = 'default',
  title,
  subtitle,
  subtitleAction,
  icon,
  children,
  borderless = false,
  ...rest
}: BannerCardProps) => {
  if (!title) return null
  return (
    <AlertAccentWrapper {...rest} $color={color} $borderless={borderless}>
      <Ends>
        <Texts>
          {icon && <BannerIcon name={icon} size={ICON_SIZE} $color={color} />}
          <TitleXSmall as="h2">{title}</TitleXSmall>
          {subtitle && (
            <Subtitle $color={color}>
              {subtitle}
              {subtitleAction}
            </Subtitle>
          )}
        </Texts>
        {children && <NotificationContent $color={color}>{children}</NotificationContent>}
      </Ends>
    </AlertAccentWrapper>
  )
}

import type { KeyboardEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { NotificationAccentWrap } from '#renderer/design-system/notices'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { BodySmall, TitleSmall } from '#renderer/design-system/type'
import { useNotificationStore } from '#renderer/session'
import type { UserNotification } from '#shared/cloud'
import type { BannerColor } from '#shared/theme'

/** Good news has no colour of its own among the banners. */
const colors: Record<string, BannerColor> = {
  Info: 'info',
  Warning: 'warning',
  Error: 'error',
  Success: 'accent',
}

const Row = styled(NotificationAccentWrap)<{ $isDisabled: boolean }>`
  position: relative;
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: 1rem;
  max-width: none;
  ${({ $isDisabled }) => $isDisabled && 'opacity: 0.65;'}
`

const Texts = styled.div`
  min-width: 0;
  overflow-wrap: anywhere;
`

/** Its link covers the whole row, and leaves the button free. */
const RowLink = styled(Link)`
  color: inherit;

  &::after {
    position: absolute;
    inset: 0;
    content: '';
  }
`

const ReadButton = styled(TinyIconButton)`
  position: relative;
  border-radius: 50%;
  color: inherit;
`

/** A notification in short, which leads to the whole of it. */
export const NotificationRow = ({
  id,
  title,
  subtitle = '',
  notificationType,
  isRead,
  isDisabled = false,
}: UserNotification) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const markNotificationRead = useNotificationStore((state) => state.markNotificationRead)
  const target = `/settings/notifications#${id}`
  const openWithSpace = (event: KeyboardEvent) => {
    if (event.key !== ' ') return
    // The page would scroll.
    event.preventDefault()
    void navigate(target)
  }
  return (
    <Row $color={colors[notificationType] ?? 'default'} $isDisabled={isDisabled}>
      <Texts>
        <TitleSmall as="h2">
          {isDisabled ? (
            title
          ) : (
            <RowLink to={target} onKeyDown={openWithSpace} viewTransition>
              {title}
            </RowLink>
          )}
        </TitleSmall>
        <BodySmall>{`${subtitle} → `}</BodySmall>
      </Texts>
      {!isRead && (
        <ReadButton
          variant="text"
          icon="closeX"
          label={t('common:notifications.markAsRead')}
          tooltip={t('common:notifications.markAsRead')}
          onClick={() => markNotificationRead(id)}
        />
      )}
    </Row>
  )
}

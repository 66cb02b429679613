import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { useRelativeTime } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { MarkdownArticle } from '#renderer/design-system/markdown'
import { NotificationStatusWrap, NotificationWrap } from '#renderer/design-system/notices'
import { BodyLarge, BodySmall, TitleMedium } from '#renderer/design-system/type'
import { useNotificationStore } from '#renderer/session'
import type { UserNotification } from '#shared/cloud'

const Item = styled(NotificationWrap)`
  padding: 1rem 1.25rem;
  outline: none;
`

/** An article among others: its texts are as large as those around them. */
const Body = styled(MarkdownArticle)`
  padding-block: 0.5rem;
  line-height: 1.5;

  && a {
    display: inline;
    font-size: inherit;
    line-height: inherit;
  }

  & > :is(p, ul, ol) {
    margin-block: 0.5rem;
  }
`

/** One notification with all that it says. */
export const NotificationItem = ({ id, title, subtitle, markdown, startDate, isRead }: UserNotification) => {
  const { t } = useTranslation()
  const relativeTime = useRelativeTime()
  const markNotificationRead = useNotificationStore((state) => state.markNotificationRead)
  return (
    <Item id={id} tabIndex={-1} data-isread={isRead}>
      <TitleMedium as="h2">{title}</TitleMedium>
      {subtitle && <BodyLarge>{subtitle}</BodyLarge>}
      {markdown && <Body>{markdown}</Body>}
      <NotificationStatusWrap>
        <BodySmall>{t('common:notifications.posted', { time: relativeTime(startDate) })}</BodySmall>
        {isRead ? (
          <Icon name="read" size={1.5} ariaLabel={t('common:notifications.seen')} />
        ) : (
          <Button $size="small" onClick={() => markNotificationRead(id)}>
            {t('common:notifications.markAsRead')}
          </Button>
        )}
      </NotificationStatusWrap>
    </Item>
  )
}

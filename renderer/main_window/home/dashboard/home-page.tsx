import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls'
import { RemoteLinkStatus } from '#renderer/controls/hub-status'
import { CardBorder, SettingsCard } from '#renderer/design-system/cards'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { useCurrentUserStore } from '#renderer/session'
import { UrgentNotifications } from '../notifications/urgent-notifications.tsx'

const Computer = styled(CardBorder)`
  max-width: 50rem;
  margin-top: 1rem;
  padding-inline: 1rem;
  background: ${({ theme }) => theme.color.card};
`

/** Who is signed in, and whether this computer is linked with the user's other devices. */
export const HomePage = () => {
  const { t } = useTranslation()
  const name = useCurrentUserStore((state) => state.currentUser?.firstName)
  const computer = useDeviceStore((state) => state.getDeviceName(state.virtualDeviceId ?? ''))
  return (
    <ToolbarPage>
      <UrgentNotifications />
      <PageWrapper
        title={name ? t('common:home.greetingByName', { name }) : t('common:home.greeting')}
        description={t('common:login.description')}
      />
      <Computer>
        <SettingsCard
          name="deviceManager"
          title={computer || t('common:home.connection')}
          description={computer && t('common:home.connection')}
        >
          <RemoteLinkStatus borderless />
        </SettingsCard>
      </Computer>
    </ToolbarPage>
  )
}

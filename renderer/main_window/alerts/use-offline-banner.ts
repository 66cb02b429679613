import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useOnlineStatus } from '#renderer/design-system/hooks'
import { useAlertsStore } from './alerts-store.ts'

const ID = 'offline'

/** Keeps the banner that tells of a lost network, for as long as it is lost. */
export const useOfflineBanner = (): void => {
  const { t } = useTranslation()
  const { isOnline } = useOnlineStatus()

  useEffect(() => {
    const { addBanner, removeBanner } = useAlertsStore.getState()
    if (isOnline) removeBanner(ID)
    else
      addBanner({
        id: ID,
        icon: 'connectionOffline',
        color: 'error',
        title: t('common:wifi.disconnected'),
        subtitle: t('common:wifi.description'),
      })
  }, [isOnline, t])
}

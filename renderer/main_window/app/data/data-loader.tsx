import { type ReactNode, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useMetricsFlagSync } from '#renderer/analytics'
import {
  followControlChanges,
  followDeviceChanges,
  followProfileChanges,
  useCurrentDeviceFetching,
  useDefaultProfiles,
  useLocalDeviceControls,
  useSyncDeviceCustomControls,
  useVirtualControllerLink,
} from '#renderer/controls'
import { SplashScreen, TitleBar } from '#renderer/design-system'
import { sendFromRenderer } from '#renderer/messaging'
import { followUserChanges, useAuthStore } from '#renderer/session'
import { followSettings } from '#renderer/settings'
import { subscribe } from '#shared/events'
import { startLoad } from './start-load.ts'

const followChanges = () => {
  const ends = [
    followUserChanges(),
    followDeviceChanges(),
    followProfileChanges(),
    followControlChanges(),
    followSettings(),
    subscribe('update-voice-dictation-controls', (phrases) =>
      sendFromRenderer('output-dictation-controls', [...phrases]),
    ),
  ]
  return () => {
    for (const end of ends) end()
  }
}

/** Shows the signed-in pages once the account's data is there, from the cloud or from this computer. */
export const DataLoader = ({ children }: { children: ReactNode }) => {
  const { t } = useTranslation()
  const isLeaving = useAuthStore((state) => state.isLoading)
  const isComplete = useAuthStore((state) => state.isLoadingDataComplete)

  useEffect(followChanges, [])
  useCurrentDeviceFetching()
  useSyncDeviceCustomControls()
  useLocalDeviceControls()
  useDefaultProfiles()
  useVirtualControllerLink()
  useMetricsFlagSync()
  useEffect(() => (isLeaving ? undefined : startLoad()), [isLeaving])

  if (isComplete && !isLeaving) return children
  return (
    <>
      <TitleBar />
      {isLeaving ? (
        <SplashScreen text={t('common:account.signout.leaving')} />
      ) : (
        <SplashScreen text={t('common:loading')} refreshButton />
      )}
    </>
  )
}

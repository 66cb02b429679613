import { type ReactNode, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useAuthStore } from '#renderer/session'
import { useFeatures } from '../features.ts'
import { SessionSplash } from '../session/session-splash.tsx'
import { startLoad } from './start-load.ts'

/** Shows the signed-in pages once the account's data is there, from the cloud or from this computer. */
export const DataLoader = ({ children }: { children: ReactNode }) => {
  const { t } = useTranslation()
  const isLeaving = useAuthStore((state) => state.isLoading)
  const isComplete = useAuthStore((state) => state.isLoadingDataComplete)

  useFeatures()
  useEffect(() => (isLeaving ? undefined : startLoad()), [isLeaving])

  if (isComplete && !isLeaving) return children
  return isLeaving ? (
    <SessionSplash text={t('common:account.signout.leaving')} />
  ) : (
    <SessionSplash text={t('common:loading')} refreshButton />
  )
}

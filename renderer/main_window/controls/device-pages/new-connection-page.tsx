import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls/devices'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper } from '#renderer/design-system/headings'
import { CircularProgress } from '#renderer/design-system/kit'
import { ToolbarPage } from '#renderer/design-system/page'
import { ImageLinkRow, RowSheet } from '#renderer/design-system/rows'
import { useCurrentUserStore } from '#renderer/session'
import { DefaultDisplayLocale } from '#shared/localization'

const Progress = styled(CircularProgress)`
  align-self: center;
  margin-top: 2rem;
`

/** The types of devices and extensions that somebody can add to their account. */
export const NewConnectionPage = () => {
  const { t } = useTranslation()
  const locale = useCurrentUserStore(
    (state) => state.userLocalePreferences?.defaultLocale ?? DefaultDisplayLocale,
  )
  const types = useDeviceStore((state) => state.deviceTypeClientList)
  const [isLoaded, setIsLoaded] = useState(false)
  const [repeats, setRepeats] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: asks once more
  useEffect(() => {
    setIsLoaded(false)
    void useDeviceStore
      .getState()
      .initializeDeviceTypesClientList(locale)
      .then(() => setIsLoaded(true))
  }, [locale, repeats])
  return (
    <ToolbarPage>
      <PageWrapper title={t('common:device.add.title')} description={t('common:device.add.description')} />
      {!isLoaded && <Progress label={t('common:loading')} />}
      {isLoaded && types.length === 0 && (
        <EmptyState
          role="status"
          icon="connectionOffline"
          iconSize={48}
          description={t('common:device.error.load')}
        >
          <EasyButton startIcon="sync" onClick={() => setRepeats(repeats + 1)}>
            {t('common:reload')}
          </EasyButton>
        </EmptyState>
      )}
      {isLoaded && types.length > 0 && (
        <RowSheet id="device-listing">
          {types.map((type) => (
            <ImageLinkRow key={type.deviceTypeId} deviceType={type} />
          ))}
        </RowSheet>
      )}
    </ToolbarPage>
  )
}

import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { useDeviceStore } from '#renderer/controls/devices'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper } from '#renderer/design-system/headings'
import { MarkdownRenderer } from '#renderer/design-system/markdown'
import type { RouteHandle } from '#renderer/design-system/navigation'
import { BannerCard } from '#renderer/design-system/notices'
import { ToolbarPage } from '#renderer/design-system/page'
import { cloud, useCurrentUserStore } from '#renderer/session'
import type { DeviceTypeListing } from '#shared/devices'
import { DefaultVoiceLocale } from '#shared/localization'

const Picture = styled.img`
  width: 40%;
  /* What is to be done stands below it, and should be in sight. */
  max-height: 30vh;
  margin: 1rem auto;
  object-fit: contain;
`

const Onwards = styled(Button)`
  align-self: center;
  margin-top: 1rem;
`

const listedType = (deviceTypeId: string | undefined) =>
  useDeviceStore.getState().deviceTypeClientList.find((type) => type.deviceTypeId === deviceTypeId)

/** Names the type on the way to its page. */
export const deviceTypeHandle: RouteHandle = {
  crumbKey: 'common:device.title',
  crumbNames: [
    {
      placeholder: 'common:device.title',
      subscribe: useDeviceStore.subscribe,
      read: ({ deviceTypeId }) => listedType(deviceTypeId)?.title,
    },
  ],
}

const fetchListing = async (deviceTypeId: string): Promise<DeviceTypeListing | null> => {
  const { userLocalePreferences } = useCurrentUserStore.getState()
  const locale = userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale
  const { data, resultType, errors } = await cloud().devices.getDeviceType(deviceTypeId, locale)
  if (!data) console.error('Failed to fetch device type listing:', resultType, ...errors.flat())
  return data ?? null
}

/** The listing of a type; undefined while it is on its way, and null when nobody offers it. */
const useListing = (deviceTypeId: string): DeviceTypeListing | null | undefined => {
  const listed = useDeviceStore(() => listedType(deviceTypeId))
  const [fetched, setFetched] = useState<DeviceTypeListing | null>()
  const isListed = listed !== undefined
  useEffect(() => {
    if (isListed) return
    let isLeft = false
    setFetched(undefined)
    void fetchListing(deviceTypeId).then((listing) => {
      if (!isLeft) setFetched(listing)
    })
    return () => {
      isLeft = true
    }
  }, [deviceTypeId, isListed])
  return listed ?? fetched
}

/** What one type of device or extension is, and how it is added. */
export const DeviceTypePage = () => {
  const { t } = useTranslation()
  const { deviceTypeId = '' } = useParams()
  const isDark = useTheme().mode === 'dark'
  const listing = useListing(deviceTypeId)
  if (!listing)
    return (
      <ToolbarPage loading={listing === undefined}>
        <PageWrapper title={t('common:device.title')} />
        <EmptyState icon="warning" description={t('common:device.add.unavailable')} />
      </ToolbarPage>
    )
  const { title, isPublic, iconUrl, darkModeIconUrl, markdownDescription } = listing
  const picture = (isDark && darkModeIconUrl) || iconUrl
  return (
    <ToolbarPage>
      <PageWrapper title={title} />
      {!isPublic && <BannerCard color="info" title={t('common:device.add.preview')} />}
      {picture && <Picture src={picture} alt="" />}
      <MarkdownRenderer>{markdownDescription}</MarkdownRenderer>
      <Onwards to="/" endIcon="forward">
        {t('common:next')}
      </Onwards>
    </ToolbarPage>
  )
}

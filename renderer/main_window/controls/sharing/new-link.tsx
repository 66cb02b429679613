import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { useProfilesStore } from '#renderer/controls/profiles'
import { Button } from '#renderer/design-system/buttons'
import { DateTimeField, RadioGroup } from '#renderer/design-system/fields'
import { pageValues } from '#renderer/messaging'
import { getShareLink } from '#shared/cloud'

const DAY_MS = 24 * 60 * 60 * 1000

interface NewLinkProps {
  onCreated(link: string): void
}

/** Asks how long and how often a link may be used, and makes it. */
export const NewLink = ({ onCreated }: NewLinkProps) => {
  const { t } = useTranslation()
  const { profileId } = useParams()
  const [usage, setUsage] = useState<'single' | 'unlimited'>('unlimited')
  const [expiration, setExpiration] = useState<'none' | 'date'>('none')
  const [moment, setMoment] = useState<Date | null>(() => new Date(Date.now() + DAY_MS))
  const [isWaiting, setIsWaiting] = useState(false)
  const text = (name: string) => t(`common:profileSharing.${name}`)

  const create = async () => {
    setIsWaiting(true)
    const expires = expiration === 'date' ? moment : null
    const { resultType, data } = await useProfilesStore
      .getState()
      .createShareLink(profileId, usage === 'single', expires)
    setIsWaiting(false)
    if (resultType === 'Ok' && data?.accessCode)
      onCreated(getShareLink(pageValues().config.portalUrl, data.accessCode))
    else useAlertsStore.getState().showError(text('failed'))
  }
  return (
    <>
      <RadioGroup
        label={text('usage.label')}
        options={(['single', 'unlimited'] as const).map((value) => ({
          value,
          label: text(`usage.${value}`),
        }))}
        value={usage}
        onChange={setUsage}
      />
      <RadioGroup
        label={text('expiration.label')}
        options={(['none', 'date'] as const).map((value) => ({ value, label: text(`expiration.${value}`) }))}
        value={expiration}
        onChange={setExpiration}
      />
      {expiration === 'date' && (
        <DateTimeField label={text('expiration.moment')} value={moment} onChange={setMoment} isFuture />
      )}
      <Button
        startIcon="share"
        disabled={isWaiting || (expiration === 'date' && !moment)}
        onClick={() => void create()}
      >
        {text('create')}
      </Button>
    </>
  )
}

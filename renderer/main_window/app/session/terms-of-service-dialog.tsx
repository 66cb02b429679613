import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { RichDialog } from '#renderer/design-system/dialogs'
import { Checkbox } from '#renderer/design-system/fields'
import { BodySmall } from '#renderer/design-system/type'
import { pageValues } from '#renderer/messaging'
import { cloud } from '#renderer/session'
import type { PendingTerms } from '#shared/cloud'
import { UserMenu } from '../chrome/user-menu/user-menu.tsx'

const Terms = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 1rem;
`

/** The day as it is written, in whatever time zone the reader is. */
const dayOf = (date: string, language: string): string => {
  const day = new Date(`${date.slice(0, 10)}T00:00`)
  return Number.isNaN(day.getTime()) ? date : day.toLocaleDateString(language)
}

interface TermsOfServiceDialogProps {
  open: boolean
  tosConfig: PendingTerms
  onAccepted(): void
}

/** Stays until the terms are accepted; the account menu is the way out for those who don't agree. */
export const TermsOfServiceDialog = ({ open, tosConfig, onAccepted }: TermsOfServiceDialogProps) => {
  const { t, i18n } = useTranslation()
  const [isRead, setIsRead] = useState(false)
  const [isAccepting, setIsAccepting] = useState(false)
  const [hasFailed, setHasFailed] = useState(false)
  const { requiredVersion, effectiveDate } = tosConfig

  const accept = async () => {
    setIsAccepting(true)
    setHasFailed(false)
    try {
      const { resultType } = await cloud().account.acceptTos({ version: requiredVersion, ipAddress: '' })
      if (resultType === 'Ok') onAccepted()
      else setHasFailed(true)
    } catch (error) {
      console.error('Failed to accept TOS', error)
      setHasFailed(true)
    }
    setIsAccepting(false)
  }

  return (
    <RichDialog
      open={open}
      title={t('common:tos.title')}
      headerActions={<UserMenu skipConfirmation={false} settingsHref="#" notificationHref="#" />}
      description={t('common:tos.description')}
      confirmButtonText={t('common:tos.accept')}
      confirmDisabled={!isRead || isAccepting}
      onConfirm={accept}
      error={hasFailed ? t('common:tos.loadError') : undefined}
    >
      <Terms>
        {effectiveDate && (
          <BodySmall>
            {t('common:tos.effectiveDate', { date: dayOf(effectiveDate, i18n.language) })}
          </BodySmall>
        )}
        <Button $color="text" href={`${pageValues().config.websiteUrl}/terms-of-use`} target="_blank">
          {t('common:tos.viewInBrowser')}
        </Button>
        <Checkbox checked={isRead} onChange={({ target }) => setIsRead(target.checked)}>
          {t('common:tos.confirm')}
        </Checkbox>
      </Terms>
    </RichDialog>
  )
}

import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import {
  type ConflictIndicator,
  type ProfileConflictGroup,
  useEditProfileStore,
} from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { DetailsSection } from '#renderer/design-system/dialogs'
import { scrollToWhenReady } from '#renderer/design-system/hooks'
import { InfoBanner } from '#renderer/design-system/notices'
import { useCurrentUserStore } from '#renderer/session'
import type { IconName } from '#shared/theme'

export const ProfileConflictIndicatorsId = 'profile_conflict_indicator_id'

const Place = styled.aside`
  outline: none;
`

const Group = styled.section`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.25rem;
  width: 100%;

  h3,
  p {
    margin: 0;
    color: inherit;
    font-size: 0.9375rem;
    line-height: 1.4;
  }

  h3 {
    font-weight: 600;
  }
`

const Item = styled(Button).attrs({ $color: 'text' })`
  max-width: 100%;
  min-height: 2.5rem;
  color: inherit;
  text-align: start;
  overflow-wrap: anywhere;

  & > * {
    min-width: 0;
  }
`

const Choices = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

interface GroupsProps {
  groups: readonly ProfileConflictGroup[]
  icon: IconName
  /** Puts the items of a group into something. */
  around?(items: ReactNode): ReactNode
}

const Groups = ({ groups, icon, around = (items) => items }: GroupsProps) => {
  const navigate = useNavigate()
  const reveal = ({ scrollID, pageLink }: ConflictIndicator) => {
    if (document.getElementById(scrollID) || !pageLink) scrollToWhenReady(scrollID)
    else void navigate({ pathname: pageLink, search: `?${new URLSearchParams({ scrollToId: scrollID })}` })
  }
  return groups.map(({ title, subtitle, items }) => (
    <Group key={title}>
      <h3>{title}</h3>
      {subtitle && <p>{subtitle}</p>}
      {around(
        items.map((item, index) => (
          <Item
            // biome-ignore lint/suspicious/noArrayIndexKey: one control may have the same fault twice
            key={`${item.scrollID} ${index}`}
            startIcon={icon}
            onClick={() => reveal(item)}
          >
            {item.displayString}
          </Item>
        )),
      )}
    </Group>
  ))
}

interface ProfileConflictIndicatorsProps {
  /** Warnings are never shown. */
  errorOnly?: boolean
}

/** Why the profile wasn't saved, or what may go wrong with it; every line leads to the place to mend it. */
export const ProfileConflictIndicators = ({ errorOnly = false }: ProfileConflictIndicatorsProps) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:profileEditor.conflicts.${name}`)
  const errors = useEditProfileStore((state) => state.profileConflictErrors)
  const warnings = useEditProfileStore((state) => state.profileConflictWarnings)
  const isAcknowledged = useEditProfileStore((state) => state.isProfileConflictsAcknowledged)
  const [isOptedOut, setIsOptedOut] = useState(
    () =>
      useCurrentUserStore.getState().currentUser?.userPreferences.isWarningConflictIndicatorsOptOut ?? false,
  )

  const optOut = async () => {
    const { updateUserPreferences } = useCurrentUserStore.getState()
    const { showError, showSuccess } = useAlertsStore.getState()
    const { resultType, errors } = await updateUserPreferences({ isWarningConflictIndicatorsOptOut: true })
    if (resultType !== 'Ok')
      return showError(errors.flat().join(', ') || t('common:account.error.preferences'))
    setIsOptedOut(true)
    showSuccess(t('common:account.success.preferences'))
  }

  if (errors.length > 0)
    return (
      // The keyboard comes here, and that nothing was saved has just been read aloud.
      <Place
        id={ProfileConflictIndicatorsId}
        tabIndex={-1}
        aria-label={errors.map(({ title, subtitle }) => subtitle ?? title).join(' ')}
      >
        <InfoBanner color="error" icon="warning" title={text('errorTitle')} subtitle={text('subtitle')}>
          <Groups groups={errors} icon="warning" />
        </InfoBanner>
      </Place>
    )
  if (warnings.length === 0 || errorOnly || isOptedOut || isAcknowledged) return null
  const title = t('common:profile.savedWithWarnings')
  return (
    <Place id={ProfileConflictIndicatorsId} tabIndex={-1} aria-label={title}>
      <InfoBanner color="warning" icon="warningTriangle" title={title} subtitle={text('subtitle')}>
        <Groups
          groups={warnings}
          icon="warningTriangle"
          around={(items) => <DetailsSection title={text('viewAll')}>{items}</DetailsSection>}
        />
        <Choices>
          <Button
            $size="small"
            $color="secondary"
            onClick={() => useEditProfileStore.getState().setIsConflictsAcknowledged(true)}
          >
            {text('ignore')}
          </Button>
          <Button $size="small" $color="secondary" onClick={() => void optOut()}>
            {text('optOut')}
          </Button>
        </Choices>
      </InfoBanner>
    </Place>
  )
}

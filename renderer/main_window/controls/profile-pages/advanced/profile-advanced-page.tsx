import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { styled } from 'styled-components'
import { UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { DeleteProfileDialog } from '#renderer/controls/profile-options'
import { EasyButton } from '#renderer/design-system/buttons'
import { CardStackLayout, SettingsCard } from '#renderer/design-system/cards'
import type { IconName } from '#shared/theme'
import { SectionPage } from './section-page.tsx'

const Action = styled(EasyButton)`
  width: fit-content;
  margin-top: 0.25rem;
`

interface Section {
  icon: IconName
  title: string
  description: string
  action: string
  page: string
  disabled?: boolean
}

/** The sections of a profile besides its controls. */
const ProfileAdvancedSections = () => {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const id = useEditProfileStore((state) => state.id)
  const isPreview = useEditProfileStore((state) => state.isPreview)
  const [isDeleting, setIsDeleting] = useState(false)
  const text = (name: string) => t(`common:profileEditor.${name}`)
  const sections: Section[] = [
    {
      icon: 'touchpad',
      title: t('common:keys.title'),
      description: text('keys.description'),
      action: text('keys.edit'),
      page: 'keybindings',
    },
    {
      icon: 'virtualButton',
      title: text('buttons.titlePlural'),
      description: text('buttons.summary'),
      action: text('buttons.edit'),
      page: 'hotkeys',
    },
    {
      icon: 'dictationPlay',
      title: t('common:dictation.title'),
      description: text('dictation.description'),
      action: text('dictation.edit'),
      page: 'dictation',
    },
    {
      icon: 'ai',
      title: t('common:profile.suggestedPrompts.title'),
      description: text('prompts.description'),
      action: text('prompts.edit'),
      page: 'suggested-prompts',
    },
    {
      icon: 'details',
      title: t('common:profileOptions.summary'),
      description: t('common:profileOptions.summaryDescription'),
      action: t('common:profileOptions.viewSummary'),
      page: 'summary',
      disabled: isPreview,
    },
  ]
  if (id)
    sections.push({
      icon: 'share',
      title: t('common:profileSharing.short'),
      description: t('common:profileSharing.description'),
      action: t('common:profileSharing.title'),
      page: 'share',
    })
  return (
    <>
      <CardStackLayout>
        {sections.map(({ icon, title, description, action, page, disabled }) => (
          <SettingsCard key={page} name={icon} title={title} description={description}>
            <Action $color="secondary" to={`${pathname}/${page}`} disabled={disabled}>
              {action}
            </Action>
          </SettingsCard>
        ))}
        {id && (
          <SettingsCard name="delete" title={t('common:dangerZone')} description={text('delete.description')}>
            <Action $color="danger" onClick={() => setIsDeleting(true)}>
              {t('common:profileOptions.delete.action')}
            </Action>
          </SettingsCard>
        )}
      </CardStackLayout>
      <DeleteProfileDialog isOpen={isDeleting} onClose={() => setIsDeleting(false)} />
      <UnsavedProfileDialog asksOnlyOutside />
    </>
  )
}

export const ProfileAdvancedPage = () => {
  const { t } = useTranslation()
  return (
    <SectionPage title={t('common:profileEditor.advanced.title')}>
      <ProfileAdvancedSections />
    </SectionPage>
  )
}

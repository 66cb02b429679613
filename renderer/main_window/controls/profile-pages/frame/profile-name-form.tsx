import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { styled } from 'styled-components'
import { AssociatedProgramsField } from '#renderer/controls/inputs'
import { profileNameMessage, useEditProfileStore } from '#renderer/controls/profile-editor'
import { ProfileLanguageVariants, ProfileOptionsPopover } from '#renderer/controls/profile-options'
import { Button } from '#renderer/design-system/buttons'
import { WarningTextField } from '#renderer/design-system/fields'
import { PageWrapper } from '#renderer/design-system/headings'
import { PROFILE_NAME_INPUT_ID } from '#renderer/navigation'
import { getLocaleTranslationKey } from '#shared/localization'

const Fields = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

/** What the app controls are called, and the programs that they belong to. */
export const ProfileNameForm = () => {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const { id, name, defaultLocale, originalProfile, associatedPrograms, isPreview } = useEditProfileStore()
  const { updateName, updateAssociatedPrograms, setHasChanges } = useEditProfileStore.getState()
  const isRefused = useEditProfileStore((state) => state.profileConflictErrors.length > 0)
  const [isWritten, setIsWritten] = useState(false)
  const message = isWritten || isRefused ? profileNameMessage(name, id, t) : ''
  return (
    <>
      <PageWrapper
        title={name || t(id ? 'common:noName' : 'common:profile.newName')}
        description={t('common:profileEditor.description')}
        prefix={originalProfile?.deviceProfileGroupId && t(getLocaleTranslationKey(defaultLocale))}
      >
        {id ? (
          <>
            <ProfileLanguageVariants />
            <ProfileOptionsPopover disabled={isPreview} />
          </>
        ) : (
          <Button $color="text" to={`${pathname}/advanced`}>
            {t('common:profileEditor.advanced.view')}
          </Button>
        )}
      </PageWrapper>
      <Fields>
        <WarningTextField
          inputProps={{ id: PROFILE_NAME_INPUT_ID, disabled: isPreview }}
          label={t('common:profileEditor.name.label')}
          placeholder={t('common:profileEditor.name.placeholder')}
          value={name}
          hasError={message !== ''}
          helperTextMessageOnError={message}
          // Whoever only comes to it has made no mistake yet.
          onFocus={() => undefined}
          onChange={({ target }) => {
            updateName(target.value)
            setHasChanges(true)
            setIsWritten(true)
          }}
        />
        <AssociatedProgramsField
          value={associatedPrograms}
          disabled={isPreview}
          onChange={(programs) => {
            updateAssociatedPrograms(programs)
            setHasChanges(true)
          }}
        />
      </Fields>
    </>
  )
}

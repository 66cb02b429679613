import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { editorRoute, useEditProfileStore } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { OptionCards } from '#renderer/design-system/fields'
import { getLocaleTranslationKey } from '#shared/localization'

/** Leads to the same app controls in another language. Only an organization's can have several. */
export const ProfileLanguageVariants = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const id = useEditProfileStore((state) => state.id) ?? ''
  const group = useEditProfileStore((state) => state.originalProfile?.deviceProfileGroup)
  const [chosen, setChosen] = useState<string | null>(null)
  const options = (group ?? []).flatMap(({ profileId: value, locale }) =>
    value ? [{ value, label: t(getLocaleTranslationKey(locale)), description: locale }] : [],
  )
  if (!id || options.length < 2) return null
  const text = (name: string) => t(`common:profileOptions.variants.${name}`)
  const close = () => setChosen(null)
  const choose = (variant: string) => {
    // Another device may have deleted it.
    if (useProfilesStore.getState().allProfiles.some((profile) => profile.id === variant)) setChosen(variant)
    else useAlertsStore.getState().showError(t('common:profileOptions.notFound'))
  }
  return (
    <>
      <Button
        $size="small"
        $color="secondary"
        startIcon="translate"
        iconSize={1}
        onClick={() => setChosen(id)}
      >
        {text('action')}
      </Button>
      <ConfirmDialog
        open={chosen !== null}
        title={text('title')}
        description={text('description')}
        confirmButtonText={t('common:save')}
        onConfirm={() => {
          close()
          if (chosen !== id) void navigate(editorRoute(chosen), { replace: true })
        }}
        onClose={close}
      >
        <OptionCards label={text('label')} options={options} value={chosen ?? id} onChange={choose} />
      </ConfirmDialog>
    </>
  )
}

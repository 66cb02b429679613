import { lazy, Suspense, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore, withOwnPhrases } from '#renderer/controls/custom-controls'
import { ConfirmDialog, type ConfirmDialogProps } from '#renderer/design-system/dialogs'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { type DisplayLocale, defaultLocalePreferences, type LocalePreferences } from '#shared/localization'
import { LanguageSection } from './language-section.tsx'

const ResetControlsQuestion = lazy(async () => ({
  default: (await import('#renderer/controls/custom-control-list')).ResetControlsQuestion,
}))

const ALERT_MS = 5000

export interface LocalizationEditDialogProps
  extends Omit<ConfirmDialogProps, 'title' | 'onConfirm' | 'onCancel' | 'children'> {
  onClose(): void
  /** Takes the display language in the place of a save. */
  customSave?(locale: DisplayLocale): void
}

/** Whether people have phrases of their own, which don't follow them to another language. */
const hasOwnPhrases = (): boolean =>
  useAuthStore.getState().isAuthenticated &&
  withOwnPhrases(useGlobalCustomControlsStore.getState().availableCustomControls).length > 0

const save = async (choice: LocalePreferences): Promise<boolean> => {
  const { saveUserLocales, updateUserLocales } = useCurrentUserStore.getState()
  // Without an account only this window has a language, and no voice model is needed yet.
  const isSignedIn = useAuthStore.getState().isAuthenticated
  const result = await (isSignedIn ? saveUserLocales(choice) : updateUserLocales(choice, false))
  return result.resultType === 'Ok'
}

/** Both languages of the user: the one that is read and the one that is spoken. */
export const LocalizationEditDialog = ({
  open,
  onClose,
  customSave,
  ...rest
}: LocalizationEditDialogProps) => {
  const { t, i18n } = useTranslation()
  const { defaultLocale, defaultVoiceLocale } =
    useCurrentUserStore((state) => state.userLocalePreferences) ?? defaultLocalePreferences
  const [changes, setChanges] = useState<Partial<LocalePreferences>>({})
  const choice: LocalePreferences = { defaultLocale, defaultVoiceLocale, ...changes }
  const [isSaving, setIsSaving] = useState(false)
  const [isAskingForControls, setIsAskingForControls] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever opens it again sees what is stored
  useEffect(() => setChanges({}), [open])

  const confirm = async () => {
    if (customSave) return customSave(choice.defaultLocale)
    setIsSaving(true)
    const isSaved = await save(choice)
    setIsSaving(false)
    // By now the texts may be in the language that was chosen.
    const { showSuccess, showError } = useAlertsStore.getState()
    if (!isSaved) return showError(i18n.t('common:localization.save.error'), ALERT_MS)
    onClose()
    const isNewVoice = choice.defaultVoiceLocale !== defaultVoiceLocale
    if (isNewVoice && hasOwnPhrases()) setIsAskingForControls(true)
    showSuccess(i18n.t('common:localization.save.success'), ALERT_MS)
  }

  if (isAskingForControls)
    return (
      <Suspense fallback={null}>
        <ResetControlsQuestion open onClose={() => setIsAskingForControls(false)} />
      </Suspense>
    )
  return (
    <ConfirmDialog
      data-testid="localization-edit-dialog"
      {...rest}
      open={open}
      title={t('common:localization.title')}
      confirmButtonText={t('common:save')}
      disabled={isSaving}
      onConfirm={confirm}
      onCancel={onClose}
      onClose={onClose}
    >
      <LanguageSection
        variant="display"
        value={choice.defaultLocale}
        onChange={(defaultLocale) => setChanges({ ...changes, defaultLocale })}
      />
      <LanguageSection
        variant="voice"
        value={choice.defaultVoiceLocale}
        onChange={(defaultVoiceLocale) => setChanges({ ...changes, defaultVoiceLocale })}
      />
    </ConfirmDialog>
  )
}

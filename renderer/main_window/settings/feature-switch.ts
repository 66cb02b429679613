import { without } from 'es-toolkit'
import { create } from 'zustand'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentUserStore } from '#renderer/session'
import type { ApiResult } from '#shared/cloud'
import type { FeatureSwitch } from '#shared/features'
import { i18n } from '#shared/localization'

/** Whether one of the features is being switched. */
const useSaving = create<{ readonly isSaving: boolean }>()(() => ({ isSaving: false }))

/**
 * Saves whether the account has a feature, and leaves all others as they are. It is told also when it seems to be so
 * already: an earlier press may still be on its way.
 */
export const saveFeature = (name: string, isOn: boolean): Promise<ApiResult> => {
  const { currentUser, updateUserPreferences } = useCurrentUserStore.getState()
  const others = without(currentUser?.userPreferences.featureFlags ?? [], name)
  const all = [...others, name]
  const [featureFlags, before] = isOn ? [all, others] : [others, all]
  return updateUserPreferences({ featureFlags }, { featureFlags: before })
}

/**
 * Turns a feature on or off for the account, and answers whether it is so. The person is told when that fails,
 * unless they didn't ask for it. A request during another one comes to nothing, so that one who presses twice
 * changes it once.
 */
export const switchFeature = async (
  name: FeatureSwitch,
  isOn: boolean,
  { isAskedFor = true } = {},
): Promise<boolean> => {
  const preferences = useCurrentUserStore.getState().currentUser?.userPreferences
  if (!preferences || useSaving.getState().isSaving) return false
  if (preferences.featureFlags.includes(name) === isOn) return true
  useSaving.setState({ isSaving: true })
  const { resultType, errors } = await saveFeature(name, isOn).finally(() =>
    useSaving.setState({ isSaving: false }),
  )
  if (resultType === 'Ok') return true
  console.error(`The feature ${name} could not be switched`, resultType, ...errors)
  if (isAskedFor)
    useAlertsStore
      .getState()
      .showError(errors.flat().join(', ') || i18n.t('common:account.error.preferences'))
  return false
}

/** A feature that people turn on for their account. */
export const useFeatureSwitch = (name: FeatureSwitch) => ({
  enabled: useCurrentUserStore((state) => state.isFeatureFlagEnabled(name)),
  /** This feature or another one is being switched. */
  updating: useSaving((state) => state.isSaving),
  setEnabled: (isOn: boolean) => switchFeature(name, isOn),
})

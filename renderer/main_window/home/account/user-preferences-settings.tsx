import { omit } from 'es-toolkit'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { Switch } from '#renderer/design-system/fields'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { useCurrentUserStore } from '#renderer/session'
import { saveFeature } from '#renderer/settings'
import { TroubleshootingActions } from '#renderer/text-generation'
import type { ApiResult } from '#shared/cloud'
import {
  EnableCameraControls,
  EnableGamepadSupport,
  EnableMetrics,
  EnableWorkflowRecording,
} from '#shared/features'
import { useFeatureFlagEditor } from './use-feature-flag-editor.ts'

/** The switches whose features exist; a subsystem joins with its own. */
const offered: readonly string[] = [
  EnableGamepadSupport,
  EnableCameraControls,
  EnableMetrics,
  EnableWorkflowRecording,
]

/** Under the row: within it they would push the switch away from under a pointer that presses once more. */
const Actions = styled(TroubleshootingActions)`
  padding: 0 0.75rem 0.75rem;
`

interface FeatureFlagToggleProps {
  flagName: string
  isEnabled: boolean
  label: string
  onToggle(flagName: string, isEnabled: boolean): void
}

const FeatureFlagToggle = ({ flagName, isEnabled, label, onToggle }: FeatureFlagToggleProps) => (
  <SettingsRow
    title={label}
    titleId={`${flagName}-label`}
    secondaryComponent={isEnabled && flagName === EnableMetrics && <Actions />}
  >
    <Switch
      aria-labelledby={`${flagName}-label`}
      checked={isEnabled}
      onChange={() => onToggle(flagName, !isEnabled)}
    />
  </SettingsRow>
)

const WARNINGS = 'isWarningConflictIndicatorsOptOut'

const savePreference = (name: string, isOn: boolean): Promise<ApiResult> =>
  name === WARNINGS
    ? useCurrentUserStore.getState().updateUserPreferences({ [WARNINGS]: isOn }, { [WARNINGS]: !isOn })
    : saveFeature(name, isOn)

/** Features that people turn on for their account. Each switch is saved at once. */
export const UserPreferencesSettings = () => {
  const { t } = useTranslation()
  const preferences = useCurrentUserStore((state) => state.currentUser?.userPreferences)
  const flags = useCurrentUserStore((state) => state.userBetaFeatureFlags)
  const { updateFeatureFlags, handleExtendedFeatureFlagChange } = useFeatureFlagEditor(
    preferences?.featureFlags ?? [],
  )
  /** Switches that aren't saved yet, by name. */
  const [unsaved, setUnsaved] = useState<Readonly<Record<string, boolean>>>({})

  const change = async (name: string, isOn: boolean) => {
    const { showError } = useAlertsStore.getState()
    setUnsaved((before) => ({ ...before, [name]: isOn }))
    try {
      const { resultType, errors } = await savePreference(name, isOn)
      if (resultType !== 'Ok')
        return showError(errors.flat().join(', ') || t('common:account.error.preferences'))
      updateFeatureFlags(name, isOn)
      const { resultType: completion } = await handleExtendedFeatureFlagChange()
      if (completion === 'Unexpected') showError(t('common:account.error.preferences'))
    } catch (error) {
      console.error('Error saving user preferences:', error)
      showError(t('common:account.error.unexpected'))
    } finally {
      // Somebody may have pressed once more meanwhile.
      setUnsaved((now) => (now[name] === isOn ? omit(now, [name]) : now))
    }
  }
  return (
    <SettingsGroup>
      <FeatureFlagToggle
        flagName={WARNINGS}
        isEnabled={unsaved[WARNINGS] ?? preferences?.[WARNINGS] ?? false}
        label={t('common:account.userPreferences.warningOptOut')}
        onToggle={change}
      />
      {flags
        .filter((name) => offered.includes(name))
        .map((name) => (
          <FeatureFlagToggle
            key={name}
            flagName={name}
            isEnabled={unsaved[name] ?? preferences?.featureFlags.includes(name) ?? false}
            label={t(`common:account.userPreferences.${name}`)}
            onToggle={change}
          />
        ))}
    </SettingsGroup>
  )
}

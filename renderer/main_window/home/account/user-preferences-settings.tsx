import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { Button } from '#renderer/design-system/buttons'
import { Switch } from '#renderer/design-system/fields'
import { SettingsButtonContainer, SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { useCurrentUserStore } from '#renderer/session'
import { TroubleshootingActions } from '#renderer/text-generation'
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

const Actions = styled(TroubleshootingActions)`
  margin-top: 0.5rem;
`

const Save = styled(SettingsButtonContainer)`
  justify-content: flex-end;
  padding: 0.75rem;

  & > .core-button {
    flex: none;
    min-width: 150px;
  }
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
    suffixComponent={isEnabled && flagName === EnableMetrics && <Actions />}
  >
    <Switch
      aria-labelledby={`${flagName}-label`}
      checked={isEnabled}
      onChange={() => onToggle(flagName, !isEnabled)}
    />
  </SettingsRow>
)

const preferences = () => useCurrentUserStore.getState().currentUser?.userPreferences

/** Features that people turn on for their account. */
export const UserPreferencesSettings = () => {
  const { t } = useTranslation()
  const flags = useCurrentUserStore((state) => state.userBetaFeatureFlags)
  const { featureFlags, updateFeatureFlags, handleExtendedFeatureFlagChange } = useFeatureFlagEditor(
    preferences()?.featureFlags ?? [],
  )
  // The profile editor switches warnings off, too.
  const keptOptOut = useCurrentUserStore(
    ({ currentUser }) => currentUser?.userPreferences.isWarningConflictIndicatorsOptOut ?? false,
  )
  const [chosenOptOut, setChosenOptOut] = useState<boolean | null>(null)
  const isOptedOut = chosenOptOut ?? keptOptOut
  /** Preferences that were switched here, by name. */
  const changed = useRef(new Map<string, boolean>())

  const save = async () => {
    const { showError, showSuccess } = useAlertsStore.getState()
    const { updateUserPreferences } = useCurrentUserStore.getState()
    try {
      // Another device may have changed other switches meanwhile.
      const others = (preferences()?.featureFlags ?? []).filter((name) => !changed.current.has(name))
      const turnedOn = [...changed.current].flatMap(([name, isOn]) => (isOn ? [name] : []))
      const { resultType, errors } = await updateUserPreferences({
        isWarningConflictIndicatorsOptOut: isOptedOut,
        featureFlags: [...others, ...turnedOn],
      })
      if (resultType !== 'Ok')
        return showError(errors.flat().join(', ') || t('common:account.error.preferences'))
      changed.current.clear()
      setChosenOptOut(null)
      const { resultType: completion } = await handleExtendedFeatureFlagChange()
      if (completion === 'Unexpected') showError(t('common:account.error.preferences'))
      else showSuccess(t('common:account.success.preferences'))
    } catch (error) {
      console.error('Error saving user preferences:', error)
      showError(t('common:account.error.unexpected'))
    }
  }
  return (
    <SettingsGroup>
      <SettingsRow title={t('common:account.userPreferences.warningOptOut')} titleId="warningOptOut-label">
        <Switch
          aria-labelledby="warningOptOut-label"
          checked={isOptedOut}
          onChange={() => setChosenOptOut(!isOptedOut)}
        />
      </SettingsRow>
      {flags
        .filter((name) => offered.includes(name))
        .map((name) => (
          <FeatureFlagToggle
            key={name}
            flagName={name}
            isEnabled={featureFlags.includes(name)}
            label={t(`common:account.userPreferences.${name}`)}
            onToggle={(flagName, isOn) => {
              changed.current.set(flagName, isOn)
              updateFeatureFlags(flagName, isOn)
            }}
          />
        ))}
      <Save>
        <Button $size="small" onClick={save}>
          {t('common:save')}
        </Button>
      </Save>
    </SettingsGroup>
  )
}

import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import {
  DefinitionSettingsRow,
  type SettingDefinition,
  SettingsButtonContainer,
} from '#renderer/design-system/settings'
import {
  clearAiHistory,
  clearMetrics,
  clearModelCache,
  clearResources,
  showMetrics,
} from './clear-actions.ts'
import { ConfirmedButton } from './confirmed-button.tsx'

const Buttons = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

/** What can be done with the notes of how models perform. */
export const TroubleshootingActions = ({ className }: { className?: string }) => {
  const { t } = useTranslation()
  return (
    <Buttons className={className}>
      <ConfirmedButton
        label={t('common:metrics.clear.button')}
        question="common:metrics.clear.confirm"
        confirmText={t('common:clear')}
        onConfirm={clearMetrics}
      />
      <Button $color="secondary" $size="small" onClick={() => void showMetrics()}>
        {t('common:metrics.download.button')}
      </Button>
    </Buttons>
  )
}

/** A row with a button that clears something. */
const clearRow =
  (question: string, clear: () => Promise<void>, label = 'common:clear') =>
  ({ definition }: { definition: SettingDefinition }) => {
    const { t } = useTranslation()
    return (
      <DefinitionSettingsRow definition={definition}>
        <SettingsButtonContainer>
          <ConfirmedButton
            label={t(label)}
            question={question}
            describedBy={`${definition.id}-label`}
            onConfirm={clear}
          />
        </SettingsButtonContainer>
      </DefinitionSettingsRow>
    )
  }

export const TerminateTextGeneration = clearRow(
  'common:textGeneration.edit.terminate.confirm',
  clearResources,
  'common:support.troubleshooting.clearResources',
)
export const ClearModelCache = clearRow(
  'common:textGeneration.edit.clearModelCache.confirm',
  clearModelCache,
  'common:support.troubleshooting.clearModels',
)
export const ClearAiHistory = clearRow('common:aiHistory.clear.confirm', clearAiHistory)

import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useOnlineStatus } from '#renderer/design-system/hooks'
import { Select } from '#renderer/design-system/kit'
import { DefinitionSettingsRow, type SettingDefinition, SettingsRow } from '#renderer/design-system/settings'
import { LightSmall } from '#renderer/design-system/type'
import { formatFileSize } from '#renderer/models'
import type { GenAIModelConfig } from '#shared/cloud'
import { formatFamilyLabel, formatModelSizeLabel, hasEnoughSpaceForDownload } from '#shared/models'
import { ModelFeatures } from './model-features.tsx'
import { ModelStatus } from './model-status.tsx'
import { type ModelLibraryState, useModelLibrary } from './use-model-library.ts'

const Choice = styled(Select)`
  width: var(--settings-control-width);
` as typeof Select

const Option = styled.span`
  display: flex;
  flex-direction: column;
`

const Details = styled(LightSmall)`
  font-size: 0.8125rem;
`

const Status = styled.div`
  padding: 0.75rem;
`

const TEXTS = 'common:textGeneration.edit.modelSelection'

/** "Norvanta M", or the model's own name where that doesn't tell it from the others. */
const shortNameOf = ({ name, sizeCode }: GenAIModelConfig, family: readonly GenAIModelConfig[]): string =>
  sizeCode && family.filter((model) => model.sizeCode === sizeCode).length === 1
    ? formatModelSizeLabel({ sizeCode })
    : name

const useDetails = ({ downloadedNames, recommendedNames, freeMb }: ModelLibraryState) => {
  const { t } = useTranslation()
  return ({ name, fileSizeMb, isAvailableForDevice }: GenAIModelConfig): string => {
    const isHere = downloadedNames.includes(name)
    const facts = [
      fileSizeMb ? formatFileSize(fileSizeMb) : null,
      recommendedNames.includes(name) && t(`${TEXTS}.recommended`),
      isHere && t(`${TEXTS}.downloaded`),
      isAvailableForDevice === false && t(`${TEXTS}.unavailable`),
      !isHere && !hasEnoughSpaceForDownload(freeMb, fileSizeMb) && t(`${TEXTS}.notEnoughSpace`),
    ]
    return facts.filter(Boolean).join(' · ')
  }
}

interface ModelSelectionProps {
  definition: SettingDefinition
  /** The chosen model's name; without one the usual model runs. */
  value: unknown
  onChange(value: string, isFinal: boolean): void
}

/** Chooses the model that runs on this computer, by its family and size, and brings it here. */
export const ModelSelection = ({ definition, value, onChange }: ModelSelectionProps) => {
  const { t } = useTranslation()
  const { isOnline } = useOnlineStatus()
  const library = useModelLibrary()
  const detailsOf = useDetails(library)
  const { models, usualName, recommendedNames } = library

  const chosen = models.find(({ name }) => name === value) ?? models.find(({ name }) => name === usualName)
  const familyOf = (model?: GenAIModelConfig) => model?.modelFamily ?? ''
  const families = [...new Set(models.map(familyOf))]
  const members = models.filter((model) => familyOf(model) === familyOf(chosen ?? models[0]))
  const choose = (name: string) => onChange(name, true)
  const chooseFamily = (family: string) => {
    const usable = models.filter(
      (model) => familyOf(model) === family && model.isAvailableForDevice !== false,
    )
    const best = usable.find(({ name }) => recommendedNames.includes(name)) ?? usable[0]
    if (best) choose(best.name)
  }

  if (models.length === 0)
    return (
      <DefinitionSettingsRow
        definition={definition}
        suffixComponent={<Details>{t(`${TEXTS}.${isOnline ? 'noModels' : 'offlineNoModels'}`)}</Details>}
      />
    )
  return (
    <div>
      <DefinitionSettingsRow definition={definition} />
      {families.length > 1 && (
        <SettingsRow title={t(`${TEXTS}.family`)} titleId="model-family-label">
          <Choice
            aria-labelledby="model-family-label"
            size="small"
            options={families.map((family) => ({
              value: family,
              label: formatFamilyLabel(family),
              disabled: models.every(
                (model) => familyOf(model) !== family || model.isAvailableForDevice === false,
              ),
            }))}
            value={familyOf(chosen ?? models[0])}
            onChange={chooseFamily}
          />
        </SettingsRow>
      )}
      <SettingsRow
        title={t(`${TEXTS}.size`)}
        titleId="model-size-label"
        titleSubtext={chosen && <ModelFeatures model={chosen} />}
      >
        <Choice
          aria-labelledby="model-size-label"
          size="small"
          placeholder={t(`${TEXTS}.selectPrompt`)}
          options={members.map((model) => ({
            value: model.name,
            textValue: shortNameOf(model, members),
            label: (
              <Option>
                {shortNameOf(model, members)}
                <Details as="span" slot="description">
                  {detailsOf(model)}
                </Details>
              </Option>
            ),
            disabled: model.isAvailableForDevice === false,
          }))}
          value={chosen?.name}
          onChange={choose}
        />
      </SettingsRow>
      {chosen && (
        <Status>
          <ModelStatus model={chosen} library={library} />
        </Status>
      )}
    </div>
  )
}

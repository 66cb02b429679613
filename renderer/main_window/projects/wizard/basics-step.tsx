import { useTranslation } from 'react-i18next'
import { onEnter } from '#renderer/design-system/composer'
import { StyledTextField } from '#renderer/design-system/fields'
import { PROJECT_DESCRIPTION_MAX_LENGTH, PROJECT_NAME_MAX_LENGTH } from '#shared/limits'
import { Stack } from '../parts.ts'
import type { StepProps } from './draft.ts'

interface BasicsStepProps extends StepProps {
  /** Somebody wanted to go on without one. */
  lacksName: boolean
  onNext(): void
}

/** What the project is called, and what it is for. */
export const BasicsStep = ({ draft, onChange, lacksName, onNext }: BasicsStepProps) => {
  const { t } = useTranslation()
  return (
    <Stack $gap={1.25}>
      <StyledTextField
        fullWidth
        required
        // Nothing else can be done on a page that has just opened without one.
        autoFocus={!draft.name}
        label={t('common:projects.fields.name')}
        placeholder={t('common:projects.fields.namePlaceholder')}
        maxLength={PROJECT_NAME_MAX_LENGTH}
        value={draft.name}
        error={lacksName}
        helperText={lacksName && t('common:projects.fields.nameRequired')}
        onChange={({ target }) => onChange({ name: target.value })}
        onKeyDown={onEnter(onNext)}
      />
      <StyledTextField
        fullWidth
        label={t('common:projects.fields.description')}
        placeholder={t('common:projects.fields.descriptionPlaceholder')}
        maxLength={PROJECT_DESCRIPTION_MAX_LENGTH}
        value={draft.description}
        onChange={({ target }) => onChange({ description: target.value })}
        onKeyDown={onEnter(onNext)}
      />
    </Stack>
  )
}

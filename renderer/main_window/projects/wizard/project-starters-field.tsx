import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { StyledTextField } from '#renderer/design-system/fields'
import { ToolButton } from '#renderer/design-system/tiny'
import { PROJECT_STARTER_PROMPTS_MAX } from '#shared/limits'
import { Grow, Line, Stack } from '../parts.ts'

interface ProjectStartersFieldProps {
  prompts: readonly string[]
  onChange(prompts: readonly string[]): void
}

/** Prompts that the project's page offers. */
export const ProjectStartersField = ({ prompts, onChange }: ProjectStartersFieldProps) => {
  const { t } = useTranslation()
  const remove = t('common:projects.fields.starters.remove')
  return (
    <Stack $gap={0.5}>
      {prompts.map((prompt, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two prompts may be equal while they are written
        <Line key={index} style={{ flexWrap: 'nowrap' }}>
          <Grow>
            <StyledTextField
              fullWidth
              // One that was just added is written next.
              autoFocus={prompt === ''}
              aria-label={`${t('common:projects.fields.starters.title')} ${index + 1}`}
              placeholder={t('common:projects.fields.starters.placeholder')}
              value={prompt}
              onChange={({ target }) => onChange(prompts.with(index, target.value))}
            />
          </Grow>
          <ToolButton
            icon="delete"
            variant="diminished"
            label={`${remove} ${index + 1}`}
            tooltip={remove}
            onClick={() => onChange(prompts.toSpliced(index, 1))}
          />
        </Line>
      ))}
      {prompts.length < PROJECT_STARTER_PROMPTS_MAX && (
        <EasyButton
          startIcon="plus"
          style={{ alignSelf: 'start' }}
          onClick={() => onChange([...prompts, ''])}
        >
          {t('common:projects.fields.starters.add')}
        </EasyButton>
      )}
    </Stack>
  )
}

import { useTranslation } from 'react-i18next'
import { Section } from '#renderer/design-system/headings'
import { useLocalSettingsStore } from '#renderer/settings'
import { Muted, Stack } from '../parts.ts'
import type { StepProps } from './draft.ts'
import { ProjectFilesField } from './project-files-field.tsx'
import { ProjectFolderField } from './project-folder-field.tsx'

/** Where the assistant works, and what it can read there. */
export const FilesStep = ({ draft, onChange }: StepProps) => {
  const { t } = useTranslation()
  const boundary = useLocalSettingsStore((state) =>
    state.draft.restrictAiToFolder ? state.draft.aiWorkspaceFolder : null,
  )
  const hint = draft.sampleId && t(`common:projects.samples.${draft.sampleId}.filesHint`)
  return (
    <div>
      <Section
        title={t('common:projects.fields.folder.title')}
        description={t('common:projects.fields.folder.help')}
      >
        <ProjectFolderField
          folder={draft.workingDirectory}
          restrict={draft.restrictToWorkingDirectory}
          globalRestrictedFolder={boundary}
          onChange={(workingDirectory) => onChange({ workingDirectory })}
          onRestrictChange={(restrictToWorkingDirectory) => onChange({ restrictToWorkingDirectory })}
        />
      </Section>
      <Section
        title={t('common:projects.fields.files.title')}
        description={t('common:projects.fields.files.help')}
      >
        <Stack>
          {hint && <Muted>{t('common:projects.fromSample.filesHint', { hint })}</Muted>}
          <ProjectFilesField
            files={draft.contextFiles}
            onChange={(contextFiles) => onChange({ contextFiles })}
          />
        </Stack>
      </Section>
    </div>
  )
}

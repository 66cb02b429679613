import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { Switch } from '#renderer/design-system/fields'
import { Note } from '#renderer/design-system/notices'
import { SettingsRow } from '#renderer/design-system/settings'
import { ToolButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'
import { isFolderInside, useMissingPaths } from '#renderer/projects/store'
import { Sheet, Stack } from '../parts.ts'
import { PathRow } from './path-rows.tsx'

interface ProjectFolderFieldProps {
  folder: string | null
  restrict: boolean
  /** The one that the person's settings never let the assistant leave. */
  globalRestrictedFolder: string | null
  onChange(folder: string | null): void
  onRestrictChange(restrict: boolean): void
}

/** Where the assistant works in the project's chats. */
export const ProjectFolderField = ({
  folder,
  restrict,
  globalRestrictedFolder,
  onChange,
  onRestrictChange,
}: ProjectFolderFieldProps) => {
  const { t } = useTranslation()
  const missing = useMissingPaths(folder ? [folder] : [])
  const choose = async () => {
    const chosen = await invokeFromRenderer('projects-pick-folder', folder).catch(() => null)
    if (chosen) onChange(chosen)
  }
  return (
    <Stack $gap={0.5}>
      <Sheet>
        <PathRow
          icon={folder ? 'folderOpen' : 'folder'}
          path={folder}
          isMissing={folder !== null && missing.has(folder)}
        >
          <EasyButton onClick={() => void choose()}>
            {t(folder ? 'common:projects.fields.folder.change' : 'common:projects.fields.folder.choose')}
          </EasyButton>
          {folder && (
            <ToolButton
              icon="closeX"
              variant="diminished"
              label={t('common:projects.fields.folder.clear')}
              tooltip={t('common:projects.fields.folder.clear')}
              onClick={() => onChange(null)}
            />
          )}
        </PathRow>
        <SettingsRow
          titleId="project-stays-in-folder"
          title={t('common:projects.fields.folder.restrict')}
          description={t('common:projects.fields.folder.restrictHelp')}
          style={{ alignItems: 'center' }}
        >
          <Switch
            aria-labelledby="project-stays-in-folder"
            checked={restrict && folder !== null}
            disabled={folder === null}
            onChange={({ target }) => onRestrictChange(target.checked)}
          />
        </SettingsRow>
      </Sheet>
      {folder && globalRestrictedFolder && !isFolderInside(folder, globalRestrictedFolder) && (
        <Note tone="warning">
          {t('common:projects.fields.folder.outsideGlobal', { folder: globalRestrictedFolder })}
        </Note>
      )}
    </Stack>
  )
}

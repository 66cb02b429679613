import { useTranslation } from 'react-i18next'
import { mergeAttachments, toPanelAttachment } from '#renderer/context'
import { EasyButton } from '#renderer/design-system/buttons'
import { ToolButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'
import { useMissingPaths } from '#renderer/projects/store'
import type { ProjectContextFile } from '#shared/projects'
import { Line, Muted, Sheet, Stack } from '../parts.ts'
import { PathRow } from './path-rows.tsx'

interface ProjectFilesFieldProps {
  files: readonly ProjectContextFile[]
  onChange(files: readonly ProjectContextFile[]): void
}

/** Files and folders that every chat of the project knows of. */
export const ProjectFilesField = ({ files, onChange }: ProjectFilesFieldProps) => {
  const { t } = useTranslation()
  const missing = useMissingPaths(files.map(({ path }) => path))
  const add = async (kind: ProjectContextFile['kind']) => {
    const chosen = await invokeFromRenderer('computer-choose-paths', { kind, multiple: true }).catch(() => [])
    if (chosen.length === 0) return
    const added = chosen.map(({ path, isFolder }) => toPanelAttachment(path, isFolder ? 'folder' : 'file'))
    onChange(mergeAttachments(files, added))
  }
  return (
    <Stack $gap={0.5}>
      {files.length === 0 ? (
        <Muted>{t('common:projects.fields.files.empty')}</Muted>
      ) : (
        <Sheet>
          {files.map(({ path, name, kind }) => {
            const remove = t('common:projects.fields.files.remove', { name })
            return (
              <PathRow
                key={path}
                icon={kind === 'folder' ? 'folder' : 'fileText'}
                name={name}
                path={path}
                isMissing={missing.has(path)}
              >
                <ToolButton
                  icon="closeX"
                  variant="diminished"
                  label={remove}
                  tooltip={remove}
                  onClick={() => onChange(files.filter((file) => file.path !== path))}
                />
              </PathRow>
            )
          })}
        </Sheet>
      )}
      <Line>
        <EasyButton startIcon="files" onClick={() => void add('file')}>
          {t('common:projects.fields.files.addFiles')}
        </EasyButton>
        <EasyButton startIcon="folderPlus" onClick={() => void add('folder')}>
          {t('common:projects.fields.files.addFolder')}
        </EasyButton>
      </Line>
    </Stack>
  )
}

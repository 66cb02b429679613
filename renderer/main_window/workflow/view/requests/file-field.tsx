import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { MixinCardButton } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { ActionList } from '#renderer/design-system/lists'
import { Notice } from '#renderer/design-system/notices'
import { useFileDrop } from '#renderer/files'
import { getOS, invokeFromRenderer } from '#renderer/messaging'
import { fileMatchesExtensions, fileNameFromPath } from '#shared/files'
import type { WorkflowQuestionField } from '#shared/workflow'
import type { ChosenFile } from '../../store/index.ts'

const INPUT = 'common:smartTasks.aiWorkflows.input'

const DropZone = styled.button<{ $isOver: boolean }>`
  ${MixinCardButton}
  min-height: 3.25rem;
  border: 1px dashed ${({ theme }) => theme.input.border};
  background: ${({ theme }) => theme.input.background};
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
  line-height: 1.4;
  overflow-wrap: anywhere;

  ${({ theme, $isOver }) =>
    $isOver &&
    css`
      border-color: ${theme.color.link};
      background: ${theme.color.accentCard};
      color: ${theme.color.text};
    `}

  small {
    display: block;
    color: ${({ theme }) => theme.color.textBodyLight};
    font-size: 0.75rem;
  }
`

interface Refused {
  readonly type: number
  readonly outside: number
}

interface WorkflowFileFieldProps {
  field: WorkflowQuestionField
  files: readonly ChosenFile[]
  /** The assistant can open nothing outside of it. */
  restrictedFolder?: string
  onChange(files: readonly ChosenFile[]): void
}

const useDropZoneText = ({ multiSelect }: WorkflowQuestionField, hasFiles: boolean) => {
  const { t } = useTranslation()
  if (hasFiles) return t(`${INPUT}.addAnotherFile`)
  const isMac = getOS() === 'MacOS'
  if (multiSelect) return t(`${INPUT}.${isMac ? 'chooseFiles' : 'dropFiles'}`)
  return t(`${INPUT}.${isMac ? 'chooseFile' : 'dropFile'}`)
}

/** An answer that is a file or a folder. */
export const WorkflowFileField = ({ field, files, restrictedFolder, onChange }: WorkflowFileFieldProps) => {
  const { t } = useTranslation()
  const { title, extensions = [], multiSelect = false } = field
  const [refused, setRefused] = useState<Refused>({ type: 0, outside: 0 })
  const dropZoneText = useDropZoneText(field, files.length > 0)
  const types = extensions.map((end) => `.${end.replace(/^\*?\./, '')}`).join(', ')

  const take = async (candidates: readonly ChosenFile[]) => {
    const fitting = candidates.filter(({ path, isFolder }) =>
      isFolder ? multiSelect : fileMatchesExtensions(path, extensions),
    )
    const outside = restrictedFolder
      ? await invokeFromRenderer(
          'computer-paths-outside',
          fitting.map(({ path }) => path),
          restrictedFolder,
        )
      : []
    const kept = fitting.filter(({ path }) => !outside.includes(path))
    setRefused({ type: candidates.length - fitting.length, outside: outside.length })
    if (kept.length === 0) return
    const known = new Set(files.map(({ path }) => path))
    onChange(multiSelect ? [...files, ...kept.filter(({ path }) => !known.has(path))] : kept.slice(0, 1))
  }
  const choose = async (kind: 'file' | 'folder') =>
    take(
      await invokeFromRenderer('computer-choose-paths', { title, kind, multiple: multiSelect, extensions }),
    )
  const { isOver, dropTarget } = useFileDrop((paths) => void take(paths))

  return (
    <>
      {files.length > 0 && (
        <ActionList
          label={title}
          items={files.map(({ path, isFolder }) => {
            const name = fileNameFromPath(path)
            return {
              id: path,
              label: name,
              title: path,
              icon: isFolder ? 'folder' : 'fileText',
              actions: [
                {
                  icon: 'closeX',
                  label: t(`${INPUT}.removeFile`, { name }),
                  onClick: () => onChange(files.filter((file) => file.path !== path)),
                },
              ],
            }
          })}
        />
      )}
      {(files.length === 0 || multiSelect) && (
        <DropZone type="button" $isOver={isOver} {...dropTarget} onClick={() => void choose('file')}>
          <Icon name="files" size={1.25} />
          <span>
            {dropZoneText}
            {types && <small>{t(`${INPUT}.acceptedFileTypes`, { types })}</small>}
          </span>
        </DropZone>
      )}
      {multiSelect && (
        <Button $color="secondary" $size="small" startIcon="folder" onClick={() => void choose('folder')}>
          {t(`${INPUT}.chooseFolder`)}
        </Button>
      )}
      {refused.type > 0 && types && <Notice>{t(`${INPUT}.wrongFileType`, { types })}</Notice>}
      {refused.outside > 0 && (
        <Notice>
          {t(`${INPUT}.outsideWorkspace`, {
            count: refused.outside,
            folder: restrictedFolder,
            setting: t('common:appSettings.aiWorkspace.restrictQuestion'),
          })}
        </Notice>
      )}
    </>
  )
}

import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TinyButton } from '#renderer/design-system/tiny'
import type { FolderTarget } from '../../run-data/index.ts'
import { openFilePath } from './open-path.ts'

interface WorkflowFileLinkProps {
  target: FolderTarget & { readonly isDirectory?: boolean }
  /** Says what a press does instead of what it is. */
  variant?: 'link' | 'text'
}

/** Opens a file or folder that a run has used. */
export const WorkflowFileLink = ({ target, variant = 'text' }: WorkflowFileLinkProps) => {
  const { t } = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const { path, name, isDirectory = false } = target
  const action = t(`common:smartTasks.aiWorkflows.files.${isDirectory ? 'openFolder' : 'openFile'}`)
  const open = async () => {
    setIsBusy(true)
    await openFilePath(target)
    setIsBusy(false)
  }
  return (
    <TinyButton
      icon={variant === 'link' ? 'externalLink' : isDirectory ? 'folder' : 'files'}
      variant="underline_text"
      title={variant === 'link' ? action : name}
      tooltip={variant === 'link' ? path : `${action} — ${path}`}
      // Disabled it would lose the keyboard.
      aria-disabled={isBusy || undefined}
      onClick={() => isBusy || void open()}
    />
  )
}

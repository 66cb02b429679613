import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { Switch } from '#renderer/design-system/fields'
import { invokeFromRenderer, tellableFailure } from '#renderer/messaging'
import { publish } from '#shared/events'
import type { Project, ProjectExportSummary } from '#shared/projects'
import { Muted, Stack } from '../parts.ts'
import { useRequest } from '../use-request.ts'

const Trouble = styled(Muted)`
  color: ${({ theme }) => theme.color.error};
`

const MEBIBYTE = 1_048_576

/** In megabytes: nobody should read that there is nothing in a small file. */
const SMALLEST = 0.1

const sizeOf = (bytes: number, language: string): string => {
  const digits = bytes < 10 * MEBIBYTE ? 1 : 0
  return new Intl.NumberFormat(language, {
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  }).format(Math.max(bytes / MEBIBYTE, SMALLEST))
}

interface ExportProjectDialogProps {
  project: Project
  onClose(): void
}

/** Tells what a project's package will hold, and saves it. */
export const ExportProjectDialog = ({ project, onClose }: ExportProjectDialogProps) => {
  const { id, name, contextFiles } = project
  const { t, i18n } = useTranslation()
  const [summary, setSummary] = useState<ProjectExportSummary | null>(null)
  const [failure, setFailure] = useState<string | null>(null)
  const [isWanted, setIsWanted] = useState(true)
  const run = useRequest()
  useEffect(() => {
    let isShown = true
    invokeFromRenderer('projects-export-summary', id).then(
      (found) => isShown && setSummary(found),
      (error: unknown) => isShown && setFailure(tellableFailure(t('common:extensions.failed'), error)),
    )
    return () => {
      isShown = false
    }
  }, [id, t])

  const { referenceCount = 0, referenceBytes = 0, referencesTooLarge = false } = summary ?? {}
  const { missingReferences = [], unreadableReferences = [], bundledSkills = [] } = summary ?? {}
  const canInclude = referenceCount > 0 && !referencesTooLarge
  const hasFiles = summary ? referenceCount > 0 : contextFiles.length > 0
  // Nobody gets a package without files that they want, because it isn't known yet which there are.
  const isKnown = summary !== null || !(isWanted && hasFiles)
  const filesText = () => {
    if (!hasFiles) return t('common:projects.export.noReferences')
    if (!summary) return t('common:projects.export.includeUnknown')
    const size = sizeOf(referenceBytes, i18n.language)
    return t('common:projects.export.includeReferences', { count: referenceCount, size })
  }
  const exportProject = () =>
    run(async () => {
      const path = await invokeFromRenderer('projects-export', id, {
        includeReferences: isWanted && canInclude,
        ...(unreadableReferences.length > 0 && { leaveOut: unreadableReferences }),
      })
      if (path === null) return
      publish('alertSuccess', { message: t('common:projects.export.done') })
      onClose()
    })
  return (
    <ConfirmDialog
      open
      title={t('common:projects.export.title', { name })}
      description={t('common:projects.export.description')}
      confirmButtonText={t('common:projects.export.confirm')}
      confirmIcon="download"
      disabled={!isKnown}
      onConfirm={() => void exportProject()}
      onCancel={onClose}
      onClose={onClose}
    >
      <Stack $gap={0.5}>
        <Switch
          checked={isWanted && (summary ? canInclude : hasFiles)}
          disabled={summary ? !canInclude : !hasFiles}
          onChange={({ target }) => setIsWanted(target.checked)}
        >
          {filesText()}
        </Switch>
        {hasFiles && <Muted>{t('common:projects.export.referencesHelp')}</Muted>}
        {failure && <Trouble role="alert">{failure}</Trouble>}
        {referencesTooLarge && <Trouble>{t('common:projects.export.tooLarge')}</Trouble>}
        {missingReferences.length > 0 && (
          <Trouble>
            {t('common:projects.export.missingReferences', { names: missingReferences.join(', ') })}
          </Trouble>
        )}
        {unreadableReferences.length > 0 && (
          <Trouble>
            {t('common:projects.export.unreadable', { names: unreadableReferences.join(', ') })}
          </Trouble>
        )}
        {bundledSkills.length > 0 && (
          <Muted>{t('common:projects.export.bundledSkills', { names: bundledSkills.join(', ') })}</Muted>
        )}
      </Stack>
    </ConfirmDialog>
  )
}

import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { TinyLabel, TinyValue } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'
import { useProjectsStore } from '#renderer/projects/store'
import { publish } from '#shared/events'
import type { Project, ProjectImportPreview } from '#shared/projects'
import { borderRadius } from '#shared/theme'
import { Grow, Line, Muted, Path, Stack } from '../parts.ts'
import { useRequest } from '../use-request.ts'

const Folder = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
  padding: 0.5rem 0.5rem 0.5rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
`

const Warning = styled(Muted)`
  color: ${({ theme }) => theme.color.error};
`

const namesOf = (items: readonly { readonly name: string }[]): string =>
  items.map(({ name }) => name).join(', ')

interface PreviewProps {
  preview: ProjectImportPreview
  folder: string
  onChangeFolder(): void
}

/** What a package brings, and where it goes. */
const Preview = ({ preview, folder, onChangeFolder }: PreviewProps) => {
  const { t } = useTranslation()
  const { references, bundledSkills, missingSkills, connectors, warnings } = preview
  const leftOut = references.filter(({ included }) => !included)
  const unmatched = connectors.filter(({ matched }) => !matched)
  return (
    <Stack>
      <Line>
        <TinyValue
          icon="notes"
          title={t('common:projects.import.instructions')}
          value={t(preview.hasInstructions ? 'common:projects.import.yes' : 'common:projects.import.none')}
        />
        <TinyValue
          icon="chat"
          title={t('common:projects.import.starterPrompts')}
          value={preview.starterPromptCount}
        />
        <TinyValue
          icon="files"
          title={t('common:projects.import.references')}
          value={references.length - leftOut.length}
        />
      </Line>
      {leftOut.length > 0 && (
        <Muted>{t('common:projects.import.referencesLeftOut', { names: namesOf(leftOut) })}</Muted>
      )}
      {bundledSkills.length + missingSkills.length > 0 && (
        <Line>
          {bundledSkills.map((name) => (
            <TinyLabel key={name} title={name} icon="checkCircle" variant="success" />
          ))}
          {missingSkills.map((name) => (
            <TinyLabel key={name} title={name} icon="warningTriangle" variant="error" />
          ))}
        </Line>
      )}
      {missingSkills.length > 0 && <Muted>{t('common:projects.import.missingSkills')}</Muted>}
      {unmatched.length > 0 && (
        <Muted>{t('common:projects.import.missingConnectors', { names: namesOf(unmatched) })}</Muted>
      )}
      {warnings.map((warning) => (
        <Warning key={warning}>{warning}</Warning>
      ))}
      <Stack $gap={0.25}>
        <Muted as="span">{t('common:projects.import.folder')}</Muted>
        <Folder>
          <Grow title={folder}>
            <Path>{folder}</Path>
          </Grow>
          <EasyButton startIcon="folderOpen" onClick={onChangeFolder}>
            {t('common:projects.import.changeFolder')}
          </EasyButton>
        </Folder>
        <Muted>{t('common:projects.import.folderHelp')}</Muted>
      </Stack>
    </Stack>
  )
}

const giveUp = (token: string): void =>
  void invokeFromRenderer('projects-cancel-import', token).catch((error: unknown) =>
    console.error('A package could not be given up:', error),
  )

interface ImportProjectDialogProps {
  onClose(): void
  onImported(project: Project): void
}

/** Shows what somebody's package brings before anything of it is added. */
export const ImportProjectDialog = ({ onClose, onImported }: ImportProjectDialogProps) => {
  const { t } = useTranslation()
  const [preview, setPreview] = useState<ProjectImportPreview | null>(null)
  const [folder, setFolder] = useState<string | null>(null)
  const run = useRequest()
  const isOpen = useRef(true)
  const held = useRef<string | null>(null)

  // Whichever way the dialog goes, a package that was only looked at is given up.
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
      if (held.current) giveUp(held.current)
    }
  }, [])

  const pick = () =>
    run(async () => {
      const found = await invokeFromRenderer('projects-pick-import')
      if (!found) return
      if (!isOpen.current) return giveUp(found.token)
      held.current = found.token
      setPreview(found)
      setFolder(null)
    })
  const changeFolder = async (shown: string) => {
    const chosen = await invokeFromRenderer('projects-pick-folder', shown).catch(() => null)
    if (chosen) setFolder(chosen)
  }
  const add = ({ token }: ProjectImportPreview) =>
    run(async () => {
      const project = await invokeFromRenderer('projects-confirm-import', token, folder).finally(() => {
        // It is gone from the main process either way.
        held.current = null
        setPreview(null)
      })
      if (!project) return publish('alertError', { message: t('common:projects.import.expired') })
      // Its page opens next, and would say that there is no such project.
      await useProjectsStore.getState().load()
      publish('alertSuccess', { message: t('common:projects.import.done', { name: project.name }) })
      onImported(project)
    })

  const pickText = t('common:projects.import.pick')
  const shownFolder = folder ?? preview?.suggestedFolder ?? ''
  return (
    <ConfirmDialog
      open
      title={preview?.displayName ?? t('common:projects.import.title')}
      description={preview ? preview.description : t('common:projects.import.description')}
      confirmButtonText={preview ? t('common:projects.import.confirm') : pickText}
      confirmIcon={preview ? 'plus' : 'folderOpen'}
      onConfirm={() => void (preview ? add(preview) : pick())}
      onCancel={onClose}
      onClose={onClose}
    >
      {preview && (
        <Preview
          preview={preview}
          folder={shownFolder}
          onChangeFolder={() => void changeFolder(shownFolder)}
        />
      )}
    </ConfirmDialog>
  )
}

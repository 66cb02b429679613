import { useTranslation } from 'react-i18next'
import { useNavigate, useParams, useSearchParams } from 'react-router'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { PROJECTS_PATH, useProject, useProjectsStore, useProjectsSync } from '#renderer/projects/store'
import { draftOfProject, draftOfSample } from './draft.ts'
import { ProjectWizard } from './project-wizard.tsx'
import { wizardSteps } from './steps.ts'

/** Sets up a new project, step by step. */
export const NewProjectPage = () => {
  const { t } = useTranslation()
  const [search] = useSearchParams()
  const sampleId = search.get('sample')
  return (
    <ProjectWizard
      key={sampleId}
      initialDraft={draftOfSample(sampleId, t)}
      initialStep="basics"
      onSave={(draft) => useProjectsStore.getState().create(draft)}
    />
  )
}

/** Changes a project, at any of the steps. */
export const EditProjectPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { projectId } = useParams()
  const [search] = useSearchParams()
  useProjectsSync()
  const isLoaded = useProjectsStore((state) => state.isLoaded)
  const project = useProject(projectId)
  if (!project && !isLoaded) return <LoadingScreen />
  if (!project)
    return (
      <EmptyState fullHeight icon="folder" iconSize={48} title={t('common:projects.edit.notFound')}>
        <EasyButton onClick={() => void navigate(PROJECTS_PATH)}>{t('common:projects.title')}</EasyButton>
      </EmptyState>
    )
  return (
    <ProjectWizard
      key={project.id}
      project={project}
      initialDraft={draftOfProject(project)}
      initialStep={wizardSteps.find((step) => step === search.get('step')) ?? 'basics'}
      onSave={(draft) => useProjectsStore.getState().update({ ...draft, id: project.id })}
    />
  )
}

import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState, LaunchCardBase } from '#renderer/design-system/cards'
import { PageWrapper } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { Note } from '#renderer/design-system/notices'
import { ToolbarPage } from '#renderer/design-system/page'
import { DisplaySmall, MixinLines } from '#renderer/design-system/type'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { isWorkflowUnavailableForRam, useModelsStore } from '#renderer/models/store'
import {
  PROJECTS_PATH,
  projectIcon,
  useMissingPaths,
  useProject,
  useProjectsStore,
  useProjectsSync,
  useStartProjectChat,
} from '#renderer/projects/store'
import { WorkflowUnavailableNotice } from '#renderer/workflow/view'
import type { Project } from '#shared/projects'
import { Muted, Stack } from '../parts.ts'
import { projectEditorPath } from '../paths.ts'
import { projectIncludesSummary } from './includes-summary.ts'
import { ProjectActions } from './project-actions.tsx'
import { type ComposerHandle, ProjectChatComposer } from './project-chat-composer.tsx'
import { ProjectChats } from './project-chats.tsx'
import { ProjectSetup } from './project-setup.tsx'

const Title = styled(DisplaySmall).attrs({ as: 'h1' })`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  overflow-wrap: anywhere;

  & > :first-child {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }
`

const TwoLines = styled.span`
  ${MixinLines(2)}
`

const Starters = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(14rem, 100%), 1fr));
  gap: 0.5rem;
  margin-top: 0.375rem;
`

/** The field in which a chat begins, with what becomes of it. */
const NewChat = ({ project }: { project: Project }) => {
  const { t } = useTranslation()
  const { color } = useTheme()
  const composer = useRef<ComposerHandle>(null)
  const { start, stop, state, dismiss } = useStartProjectChat(project.id)
  const isUnavailable = useModelsStore((models) => isWorkflowUnavailableForRam(models.workflowCapability))
  const summary = projectIncludesSummary(t, project)
  if (isUnavailable)
    return (
      <>
        <WorkflowUnavailableNotice />
        <Muted>{t('common:projects.unavailable')}</Muted>
      </>
    )
  return (
    <>
      <ProjectChatComposer
        key={project.id}
        ref={composer}
        project={project}
        busy={state === 'starting'}
        onSubmit={start}
        onStop={stop}
      />
      {state === 'starting' && <Muted role="status">{t('common:projects.detail.starting')}</Muted>}
      {(state === 'busy' || state === 'failed') && (
        <Note
          tone="warning"
          end={
            <EasyButton $color="text" onClick={dismiss}>
              {t('common:close')}
            </EasyButton>
          }
        >
          {t(state === 'busy' ? 'common:projects.detail.busy' : 'common:projects.detail.startFailed')}
        </Note>
      )}
      <Muted>
        {summary
          ? t('common:projects.detail.includes', { parts: summary })
          : t('common:projects.detail.includesNothing')}
      </Muted>
      {project.starterPrompts.length > 0 && (
        <section aria-label={t('common:projects.detail.starters')}>
          <Muted as="h2" style={{ margin: 0, fontWeight: 600 }}>
            {t('common:projects.detail.starters')}
          </Muted>
          <Starters>
            {project.starterPrompts.map((prompt) => (
              <LaunchCardBase
                key={prompt}
                picture={<Icon name="sparkles" size={1.125} />}
                title={prompt}
                accent={color.automate}
                onClick={() => composer.current?.fill(prompt)}
              />
            ))}
          </Starters>
        </section>
      )}
    </>
  )
}

const ProjectHome = ({ project }: { project: Project }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { workingDirectory, contextFiles, description, instructions } = project
  const missing = useMissingPaths([
    ...(workingDirectory ? [workingDirectory] : []),
    ...contextFiles.map(({ path }) => path),
  ])
  return (
    <ToolbarPage>
      <PageWrapper
        title={
          <Title>
            <Icon name={projectIcon(project)} size={2} />
            {project.name}
          </Title>
        }
        description={description && <TwoLines title={description}>{description}</TwoLines>}
      >
        <ProjectActions project={project} />
      </PageWrapper>
      <Stack>
        {!instructions.trim() && (
          <Note
            icon="idea"
            title={t('common:projects.detail.nudge.title')}
            end={
              <EasyButton
                startIcon="plus"
                onClick={() => void navigate(projectEditorPath(project.id, 'instructions'))}
              >
                {t('common:projects.detail.nudge.action')}
              </EasyButton>
            }
          >
            {t('common:projects.detail.nudge.body')}
          </Note>
        )}
        {missing.size > 0 && (
          <Note
            tone="warning"
            end={
              <EasyButton
                startIcon="edit"
                onClick={() => void navigate(projectEditorPath(project.id, 'files'))}
              >
                {t('common:projects.detail.replaceFiles')}
              </EasyButton>
            }
          >
            {t('common:projects.detail.missingPaths')}
          </Note>
        )}
        <NewChat project={project} />
      </Stack>
      <ProjectChats projectId={project.id} />
      <ProjectSetup project={project} missing={missing} />
    </ToolbarPage>
  )
}

/** The project that the route names, as soon as the projects are known. */
export const ProjectPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { projectId } = useParams()
  useProjectsSync()
  const isLoaded = useProjectsStore((state) => state.isLoaded)
  const project = useProject(projectId)
  if (project) return <ProjectHome key={project.id} project={project} />
  if (!isLoaded) return <LoadingScreen />
  return (
    <EmptyState fullHeight icon="folder" iconSize={48} title={t('common:projects.detail.notFound')}>
      <EasyButton onClick={() => void navigate(PROJECTS_PATH)}>{t('common:projects.title')}</EasyButton>
    </EmptyState>
  )
}

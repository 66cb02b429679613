import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper, Section } from '#renderer/design-system/headings'
import { PagedList } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { projectPath, SAMPLE_PROJECTS, useProjectsStore, useProjectsSync } from '#renderer/projects/store'
import { ImportProjectDialog } from '../packages/import-project-dialog.tsx'
import { Line } from '../parts.ts'
import { NEW_PROJECT_PATH, sampleProjectPath } from '../paths.ts'
import { ProjectCard, ProjectGrid, SampleProjectCard } from './cards.tsx'
import { ProjectTips } from './project-tips.tsx'

/** People's projects, and where new ones begin. */
export const ProjectsPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  useProjectsSync()
  const { projects, stats, isLoaded } = useProjectsStore()
  const [isImporting, setIsImporting] = useState(false)
  const open = (path: string) => () => void navigate(path)

  if (!isLoaded) return <LoadingScreen />
  const isEmpty = projects.length === 0
  return (
    <ToolbarPage>
      <PageWrapper title={t('common:projects.title')} description={t('common:projects.description')}>
        <Line>
          <EasyButton startIcon="download" onClick={() => setIsImporting(true)}>
            {t('common:projects.import.action')}
          </EasyButton>
          <Button startIcon="plus" iconSize={1.125} onClick={open(NEW_PROJECT_PATH)}>
            {t('common:projects.new')}
          </Button>
        </Line>
      </PageWrapper>
      {isEmpty ? (
        <EmptyState
          as="h2"
          icon="folderPlus"
          iconSize={56}
          title={t('common:projects.empty.title')}
          description={t('common:projects.empty.description')}
        >
          <EasyButton startIcon="folderPlus" onClick={open(NEW_PROJECT_PATH)}>
            {t('common:projects.empty.fromScratch')}
          </EasyButton>
        </EmptyState>
      ) : (
        <Section title={t('common:projects.list.yours')}>
          <PagedList entries={projects} nameOf={({ name }) => name}>
            {(shown) => (
              <ProjectGrid $minWidth="18rem">
                {shown.map((project) => (
                  <ProjectCard
                    key={project.id}
                    project={project}
                    stats={stats[project.id]}
                    onOpen={open(projectPath(project.id))}
                  />
                ))}
              </ProjectGrid>
            )}
          </PagedList>
        </Section>
      )}
      <Section
        title={t('common:projects.samples.title')}
        description={t('common:projects.samples.description')}
      >
        <ProjectGrid $minWidth="13rem">
          {SAMPLE_PROJECTS.map((sample) => (
            <SampleProjectCard key={sample.id} sample={sample} onUse={open(sampleProjectPath(sample.id))} />
          ))}
        </ProjectGrid>
      </Section>
      <ProjectTips defaultOpen={isEmpty} />
      {isImporting && (
        <ImportProjectDialog
          onClose={() => setIsImporting(false)}
          onImported={({ id }) => {
            setIsImporting(false)
            void navigate(projectPath(id))
          }}
        />
      )}
    </ToolbarPage>
  )
}

import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { useProjectsStore, useProjectsSync } from '#renderer/projects/store'
import { ProjectRow } from './project-row.tsx'
import { RecentSection } from './recent-section.tsx'

const SHOWN = 3

const News = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  color: ${({ theme }) => theme.color.accent};
  font-size: 0.875rem;
  font-weight: 500;
`

/** The projects to go on with: those with new results come first. */
export const HomeProjectsSection = () => {
  const { t } = useTranslation()
  const { projects, stats, isLoaded } = useProjectsStore()
  useProjectsSync()
  const hasNews = ({ id }: { id: string }) => (stats[id]?.unreadCount ?? 0) > 0
  const withNews = projects.filter(hasNews)
  const sorted = [...withNews, ...projects.filter((project) => !hasNews(project))]
  return (
    <RecentSection
      name="projects"
      icon="folderOpen"
      to="/projects"
      items={isLoaded ? sorted.slice(0, SHOWN) : undefined}
      emptyAction={
        <Button $color="text" to="/projects">
          {t('common:workspace.projects.create')}
        </Button>
      }
      status={
        withNews.length > 0 && (
          <News role="status">
            <Icon name="notification" size={1} />
            {t('common:workspace.projects.updates', { count: withNews.length })}
          </News>
        )
      }
      renderItem={(project) => <ProjectRow key={project.id} project={project} stats={stats[project.id]} />}
    />
  )
}

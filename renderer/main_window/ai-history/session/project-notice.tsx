import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { projectPath, useProject, useProjectsSync } from '#renderer/projects/store'
import { OriginNotice } from './origin-notice.tsx'

/** Says to which project the session belongs, as long as there is one, and leads to it. */
export const ProjectNotice = ({ projectId }: { projectId: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  useProjectsSync()
  const project = useProject(projectId)
  if (!project) return null
  return (
    <OriginNotice
      icon="folderOpen"
      action={t('common:projects.chat.open')}
      onOpen={() => void navigate(projectPath(project.id))}
    >
      {t('common:projects.chat.partOf', { name: project.name })}
    </OriginNotice>
  )
}

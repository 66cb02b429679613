import type { Translate } from '#shared/localization'
import type { Project } from '#shared/projects'

/** Names what a project brings to each of its chats; null when it brings nothing. */
export const projectIncludesSummary = (t: Translate, project: Project): string | null => {
  const part = (name: string, count: number) =>
    count > 0 ? [t(`common:projects.detail.includes${name}`, { count })] : []
  const parts = [
    ...part('Instructions', project.instructions.trim() ? 1 : 0),
    ...part('Folder', project.workingDirectory ? 1 : 0),
    ...part('Files', project.contextFiles.length),
    ...part('Skills', project.skillIds.length),
    ...part('Connectors', project.mcpServerIds.length),
  ]
  return parts.length > 0 ? parts.join(', ') : null
}

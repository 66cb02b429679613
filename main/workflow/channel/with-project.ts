import { uniq } from 'es-toolkit'
import type { RunProject } from '#main/projects/projects'
import type { AutomationStartRequest } from '#shared/workflow'

/** The request with what its project brings to every run. */
export const withProject = (
  request: AutomationStartRequest,
  project: RunProject | null,
): AutomationStartRequest => {
  const { selectedSkillIds = [], selectedMcpServerIds = [] } = request
  return {
    ...request,
    projectId: project?.id,
    selectedSkillIds: uniq([...selectedSkillIds, ...(project?.skillIds ?? [])]),
    selectedMcpServerIds: uniq([...selectedMcpServerIds, ...(project?.mcpServerIds ?? [])]),
  }
}

export const PROJECTS_PATH = '/projects'

export const projectPath = (id: string): string => `${PROJECTS_PATH}/${encodeURIComponent(id)}`

export const projectChatPath = (projectId: string, sessionId: string): string =>
  `${projectPath(projectId)}/chats/${encodeURIComponent(sessionId)}`

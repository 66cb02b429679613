export const TASKS_PATH = '/scheduled-tasks'
export const NEW_TASK_PATH = `${TASKS_PATH}/new`
export const taskPath = (id: string): string => `${TASKS_PATH}/${encodeURIComponent(id)}`
/** Where the history shows what a run did. */
export const outputPath = (sessionId: string): string => `/ai-history/${encodeURIComponent(sessionId)}`

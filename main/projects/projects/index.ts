/** People's projects: who has which, and what a run in one of them is told. */
export { buildProjectPrompt } from './project-prompt.ts'
export { ProjectsService } from './projects-service.ts'
export { resolveProjectWorkspaceScope } from './workspace-scope.ts'

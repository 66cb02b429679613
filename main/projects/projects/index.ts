/** People's projects: who has which, and what a run in one of them is told. */
export { ProjectsService } from './projects-service.ts'
export { findRunProject, type RunProject } from './run-project.ts'

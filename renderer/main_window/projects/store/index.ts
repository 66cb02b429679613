/**
 * People's projects, as a window knows them.
 *
 * For others:
 * - `useProjectsStore`, `useProjectsSync`: the projects, and whether something in their chats is new
 * - `projectPath`: the page of one
 */
export { folderName, isFolderInside, projectIcon } from './display.ts'
export { useMissingPaths } from './missing-paths.ts'
export { PROJECTS_PATH, projectChatPath, projectPath } from './paths.ts'
export { projectsSignOut, useProject, useProjectsStore, useProjectsSync } from './projects-store.ts'
export { findSampleProject, SAMPLE_PROJECTS, type SampleProject } from './samples.ts'
export { type ProjectChatRequest, takeBackRequest, useStartProjectChat } from './start-project-chat.ts'

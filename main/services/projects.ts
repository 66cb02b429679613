import { join } from 'node:path'
import { app, dialog, safeStorage, shell } from 'electron'
import { runWithPanelPromptVisible } from '#main/ai-history'
import { ProjectsChannel, ProjectsService } from '#main/projects/projects'
import type { ShellServices } from './shell.ts'

/** Ongoing work of people. */
export const buildProjectServices = ({ windowManagementService: windows }: ShellServices) => {
  const projectsService = new ProjectsService({
    baseDir: join(app.getPath('userData'), 'storage/projects'),
    encryption: safeStorage,
    runKeychainCall: runWithPanelPromptVisible(windows, process.platform),
  })
  return {
    projectsService,
    projectsChannel: new ProjectsChannel({ windows, projects: projectsService, dialog, shell }),
  }
}

export type ProjectServices = ReturnType<typeof buildProjectServices>

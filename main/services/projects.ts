import { join } from 'node:path'
import { app, dialog, safeStorage, shell } from 'electron'
import { runWithPanelPromptVisible } from '#main/ai-history'
import { ProjectsChannel } from '#main/projects/channel'
import { ProjectPackageIo } from '#main/projects/packages'
import { ProjectsService } from '#main/projects/projects'
import type { ExtensionServices } from './extensions.ts'
import type { ShellServices } from './shell.ts'

/** Builds the store of people's ongoing work. */
export const buildProjectServices = ({
  windows,
  skillsService,
  mcpService,
}: ShellServices & ExtensionServices) => {
  const projectsService = new ProjectsService({
    baseDir: join(app.getPath('userData'), 'storage/projects'),
    encryption: safeStorage,
    runKeychainCall: runWithPanelPromptVisible(windows, process.platform),
  })
  const packages = new ProjectPackageIo({
    projects: projectsService,
    skills: skillsService,
    connectors: { list: () => mcpService.library.list() },
  })
  return {
    projectsService,
    projectsChannel: new ProjectsChannel({ windows, projects: projectsService, packages, dialog, shell }),
  }
}

export type ProjectServices = ReturnType<typeof buildProjectServices>

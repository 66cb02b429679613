import { join } from 'node:path'
import { app, dialog, shell } from 'electron'
import { SkillsChannel, SkillsService } from '#main/extensions'
import type { ShellServices } from './shell.ts'

/** What people add to the assistant. */
export const buildExtensionServices = ({ windowManagementService }: ShellServices) => {
  const skillsService = new SkillsService(join(app.getPath('userData'), 'skills'))
  return {
    skillsService,
    skillsChannel: new SkillsChannel(windowManagementService, skillsService, { app, dialog, shell }),
  }
}

export type ExtensionServices = ReturnType<typeof buildExtensionServices>

import { join } from 'node:path'
import { app, dialog, safeStorage, shell } from 'electron'
import { runWithPanelPromptVisible } from '#main/ai-history'
import {
  BrowserAnswers,
  ConnectorLibraries,
  ConnectorSecrets,
  McpChannel,
  McpService,
  SkillsChannel,
  SkillsService,
} from '#main/extensions'
import { getAppCallbackRedirectUri } from '#shared/config'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'

/** Builds the libraries of what people add to the assistant: skills and connectors. */
export const buildExtensionServices = ({ windows, server, config }: ShellServices & ModelServices) => {
  const skillsService = new SkillsService(join(app.getPath('userData'), 'skills'))
  const connectors = join(app.getPath('userData'), 'connectors')
  const secrets = new ConnectorSecrets({
    baseDir: connectors,
    encryption: safeStorage,
    runKeychainCall: runWithPanelPromptVisible(windows, process.platform),
  })
  const signInAnswers = new BrowserAnswers()
  const mcpService = new McpService(new ConnectorLibraries(connectors, secrets), {
    answers: signInAnswers,
    openInBrowser: (address) => shell.openExternal(address),
    appCallback: getAppCallbackRedirectUri(config),
  })
  return {
    skillsService,
    skillsChannel: new SkillsChannel(windows, skillsService, {
      app,
      dialog,
      shell,
      secrets: () => mcpService.library.secretTexts(),
    }),
    signInAnswers,
    mcpService,
    mcpChannel: new McpChannel({
      windows,
      service: mcpService,
      contextWindow: () => server.getActiveContextSize(),
    }),
  }
}

export type ExtensionServices = ReturnType<typeof buildExtensionServices>

import { app, safeStorage } from 'electron'
import { AutomationApi } from '#main/automation-api'
import type { ExtensionServices } from './extensions.ts'
import type { ModelServices } from './models.ts'
import type { WorkflowServices } from './workflows.ts'

/** What other programs may have the assistant do. */
export const buildAutomationServices = ({
  workflowChannel,
  mcpService,
  llamaServerManager,
  modelDownloadManager,
}: ExtensionServices & ModelServices & WorkflowServices) => ({
  automationApi: new AutomationApi({
    dataFolder: app.getPath('userData'),
    encryption: safeStorage,
    appVersion: app.getVersion(),
    modelServer: llamaServerManager,
    models: modelDownloadManager,
    host: workflowChannel,
    registeredServers: async () => (await mcpService.library.list()).map(({ name }) => name),
  }),
})

export type AutomationServices = ReturnType<typeof buildAutomationServices>

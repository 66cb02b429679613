import { app, Notification, safeStorage } from 'electron'
import { AutomationApi } from '#main/automation-api'
import { notify } from '#main/shell/windows'
import { foldersOf } from '#main/workflow'
import { allowsExtensions } from '#shared/cloud'
import { i18n } from '#shared/localization'
import type { LocalAppSettings } from '#shared/settings'
import type { ControlServices } from './control.ts'
import type { DesktopServices } from './desktop.ts'
import type { ExtensionServices } from './extensions.ts'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'
import type { SpeechServices } from './speech.ts'
import type { WorkflowServices } from './workflows.ts'

/** Builds the server by which other programs ask the assistant. */
export const buildAutomationServices = ({
  workflowChannel,
  mcpService,
  server,
  models,
  workflowEngine,
  settingsService,
  locales,
  stores,
  windows,
  deepLinks,
  mediaTranscriber,
  whisperChannel,
  updateSettings,
  commandGate,
}: ShellServices &
  Pick<ControlServices, 'commandGate'> &
  DesktopServices &
  ExtensionServices &
  ModelServices &
  SpeechServices &
  WorkflowServices & {
    /** False when they could not be stored. */
    readonly updateSettings: (settings: LocalAppSettings) => Promise<boolean>
  }) => ({
  automationApi: new AutomationApi({
    dataFolder: app.getPath('userData'),
    encryption: safeStorage,
    appVersion: app.getVersion(),
    modelServer: server,
    models,
    speech: {
      windows,
      transcriber: mediaTranscriber,
      whisperStatus: () => whisperChannel.status,
      voiceLocale: () => locales.getLocalePreferences().defaultVoiceLocale,
      chosenInput: () => settingsService.getLocalSettings().preferredAudioInputDeviceId,
    },
    settings: {
      current: () => settingsService.getLocalSettings(),
      locales: () => locales.getLocalePreferences(),
      apply: async (settings) => {
        const isStored = await updateSettings(settings)
        workflowChannel.changeFolders(foldersOf(settings))
        workflowEngine.tell({ type: 'templates', documentTemplates: settings.documentTemplates })
        if (!isStored) throw new Error('The settings could not be stored')
      },
    },
    onMove: (port) => {
      notify(Notification, {
        title: i18n.t('common:extensions.automateHttpServer.moved.title'),
        text: i18n.t('common:extensions.automateHttpServer.moved.text', { port }),
        isSilent: false,
        onClick: () => deepLinks.showPage('extensions/features/open/automate-http-server'),
      })
    },
    host: workflowChannel,
    mayBegin: () => commandGate.isOpen,
    mayBringConnectors: () => allowsExtensions(stores.membershipService.data, 'mcp', 'personalPolicy'),
    registeredServers: async () => (await mcpService.library.list()).map(({ name }) => name),
  }),
})

export type AutomationServices = ReturnType<typeof buildAutomationServices>

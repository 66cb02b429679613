import { join } from 'node:path'
import type { ModelDownloadManager } from '#main/model-library'
import { createLogger, type UserId } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'
import { AUTOMATE_WORKSPACE } from '#shared/automation'
import { messageOf } from '#shared/lib'
import type { LlamaBackendInfo } from '#shared/models'
import { chatRoutes } from './chat/index.ts'
import { AutomateModels } from './models/index.ts'
import { AutomateRuns, type AutomateRunsParts, runRoutes, toolRoutes } from './runs/index.ts'
import {
  AutomateHttpServer,
  AutomateHttpSettingsStore,
  healthOf,
  jsonRoute,
  readLaunchOption,
} from './server/index.ts'
import { createSettingsRoutes, type SettingsParts } from './settings/index.ts'
import {
  AutomateSpeechController,
  AutomateSpeechHub,
  createSpeechRoutes,
  type SpeechParts,
} from './speech/index.ts'

const logger = createLogger('[AutomateHttpServer]')

interface AutomationApiParts
  extends Pick<AutomateRunsParts, 'host' | 'registeredServers' | 'mayBringConnectors' | 'mayBegin'> {
  readonly dataFolder: string
  readonly encryption: SystemEncryption
  readonly appVersion: string
  readonly models: ModelDownloadManager
  readonly settings: SettingsParts
  readonly speech: SpeechParts
  /** Other programs reach Norvanta at this port from now on, and with a new key. */
  readonly onMove: (port: number) => void
  readonly modelServer: {
    getActiveBackendInfo(): LlamaBackendInfo
    getActiveContextSize(): number | null
  }
}

/** Everything that other programs can ask of Norvanta. Nothing runs before the person switches it on. */
export class AutomationApi {
  readonly server: AutomateHttpServer
  readonly #runs: AutomateRuns
  readonly #speech: AutomateSpeechController
  readonly #models: ModelDownloadManager

  constructor(parts: AutomationApiParts) {
    const { dataFolder, appVersion, modelServer, models, host } = parts
    const settingsStore = new AutomateHttpSettingsStore(dataFolder, parts.encryption)
    const workspace = join(dataFolder, AUTOMATE_WORKSPACE)
    const backend = () => modelServer.getActiveBackendInfo()
    const runs: AutomateRuns = new AutomateRuns({
      host,
      workspace,
      registeredServers: parts.registeredServers,
      mayBringConnectors: parts.mayBringConnectors,
      mayBegin: parts.mayBegin,
      preferences: () => settingsStore.getPreferences(),
      problemWithModel: (modelName) => automateModels.problemWith(modelName),
      origin: () => ({ appVersion, backend: backend(), modelName: host.getRuntimeInfo().modelName }),
    })
    const automateModels = new AutomateModels({ models, host, runs })
    const health = () => ({
      ...healthOf({
        appVersion,
        workspace,
        runs,
        backend,
        runtimeInfo: () => host.getRuntimeInfo(),
        contextSize: () => modelServer.getActiveContextSize(),
      }),
      launchModelSelectionError: models.launchChoice.error ?? null,
      automateModelSelection: automateModels.selection,
    })
    const hub = new AutomateSpeechHub()
    const speech = new AutomateSpeechController(hub, parts.speech)
    this.#speech = speech
    this.#runs = runs
    this.#models = models
    this.server = new AutomateHttpServer({
      settingsStore,
      workspace,
      routes: [
        jsonRoute('GET', '/health', health),
        ...automateModels.routes,
        ...toolRoutes(settingsStore),
        ...runRoutes(runs),
        ...chatRoutes(runs),
        createSettingsRoutes(parts.settings, settingsStore),
        createSpeechRoutes(hub, speech),
      ],
      onMove: parts.onMove,
      onStart: () => speech.follow(true),
      onStop: () => {
        speech.follow(false)
        runs.stop()
        automateModels.forget()
      },
    })
  }

  initializeListeners(): void {
    this.server.initializeListeners()
    this.#speech.initializeListeners()
  }

  /** Takes wishes for this run of the application from its command line. One that can't be read changes nothing. */
  async applyLaunchOptions(args: readonly string[]): Promise<void> {
    const read = (...names: readonly string[]): string | undefined => {
      try {
        return readLaunchOption(names, args)
      } catch (error) {
        logger.warn(messageOf(error))
        return undefined
      }
    }
    const [modelName, family] = [read('--model'), read('--family')]
    const sizeCode = read('--size', '--size-code')
    if (modelName || family || sizeCode) this.#models.launchChoice.select({ modelName, family, sizeCode })
    const port = read('--port', '--automate-http-port')
    if (port !== undefined)
      await this.server.setLaunchPort(Number(port)).catch((error: unknown) => logger.warn(messageOf(error)))
  }

  /** Programs reach nobody from the first step of a sign-out on. */
  beginSignOut(): Promise<void> {
    return this.setUser(null)
  }

  /** Programs reach the assistant of this person, if they have allowed it. */
  setUser(userId: UserId): Promise<void> {
    this.#runs.setOpen(userId !== null)
    return this.server.setUser(userId)
  }
}

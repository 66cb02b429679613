import { join } from 'node:path'
import type { UserId } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'
import { AUTOMATE_WORKSPACE } from '#shared/automation'
import type { LlamaBackendInfo } from '#shared/models'
import { chatRoutes } from './chat/index.ts'
import { AutomateRuns, type AutomateRunsParts, runRoutes, toolRoutes } from './runs/index.ts'
import { AutomateHttpServer, AutomateHttpSettingsStore, healthOf, jsonRoute } from './server/index.ts'

interface AutomationApiParts extends Pick<AutomateRunsParts, 'host' | 'registeredServers'> {
  readonly dataFolder: string
  readonly encryption: SystemEncryption
  readonly appVersion: string
  readonly modelServer: {
    getActiveBackendInfo(): LlamaBackendInfo
    getActiveContextSize(): number | null
  }
}

/** Everything that other programs can ask of Norvanta. Nothing runs before the person switches it on. */
export class AutomationApi {
  readonly server: AutomateHttpServer
  readonly #runs: AutomateRuns

  constructor({
    dataFolder,
    encryption,
    appVersion,
    modelServer,
    host,
    registeredServers,
  }: AutomationApiParts) {
    const settingsStore = new AutomateHttpSettingsStore(
      join(dataFolder, 'automate-http-server.json'),
      encryption,
    )
    const workspace = join(dataFolder, AUTOMATE_WORKSPACE)
    const backend = () => modelServer.getActiveBackendInfo()
    const runs = new AutomateRuns({
      ...{ host, registeredServers, workspace },
      preferences: () => settingsStore.getPreferences(),
      origin: () => ({ appVersion, backend: backend(), modelName: host.getRuntimeInfo().modelName }),
    })
    const health = () =>
      healthOf({
        ...{ appVersion, workspace, runs, backend },
        runtimeInfo: () => host.getRuntimeInfo(),
        contextSize: () => modelServer.getActiveContextSize(),
      })
    this.#runs = runs
    this.server = new AutomateHttpServer({
      ...{ settingsStore, workspace },
      routes: [
        jsonRoute('GET', '/health', health),
        ...toolRoutes(settingsStore),
        ...runRoutes(runs),
        ...chatRoutes(runs),
      ],
      onStop: () => runs.stop(),
    })
  }

  /** Programs can have nothing done from the first step of a sign-out on, until somebody is signed in again. */
  beginSignOut(): void {
    this.#runs.setOpen(false)
  }

  setUser(userId: UserId): void {
    this.#runs.setOpen(userId !== null)
  }
}

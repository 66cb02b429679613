import { createLogger } from '#main/node'
import { handleIpcInvoke, tellWindows } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import { LLAMA_SLOT_CONTEXT } from '#shared/models'
import type { McpService } from './mcp-service.ts'

const logger = createLogger('[McpChannel]')

interface ChannelParts {
  readonly windows: Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>
  readonly service: McpService
  /** How much the model that runs now can hold, in tokens; null when none runs. */
  readonly contextWindow: () => number | null
}

/** Shows windows the services that the person has connected, and changes them for them. */
export class McpChannel {
  readonly #parts: ChannelParts

  constructor(parts: ChannelParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    const { service, contextWindow } = this.#parts
    handleIpcInvoke('connectors-list', async () => {
      try {
        return await service.list()
      } catch (error) {
        logger.error('The servers could not be listed:', error)
        return []
      }
    })
    handleIpcInvoke('connectors-create', (_event, input) => this.#change(service.library.create(input)))
    handleIpcInvoke('connectors-update', (_event, change) => this.#change(service.library.update(change)))
    handleIpcInvoke('connectors-delete', (_event, id) => {
      service.cancelSignIn(id)
      return this.#change(service.library.delete(id))
    })
    handleIpcInvoke('connectors-disable', async (_event, ids) => {
      if ((await service.library.disable(ids)) > 0) this.announce()
    })
    handleIpcInvoke('connectors-set-require-approval', (_event, id, requireApproval) =>
      this.#change(service.library.update({ id, requireApproval })),
    )
    handleIpcInvoke('connectors-set-disabled-tools', (_event, id, disabledTools) =>
      this.#change(service.library.update({ id, disabledTools })),
    )
    handleIpcInvoke('connectors-context-window', () => contextWindow() ?? LLAMA_SLOT_CONTEXT)
    handleIpcInvoke('connectors-set-secret', (_event, ...secret) =>
      this.#change(service.library.setSecret(...secret)),
    )
    handleIpcInvoke('connectors-clear-secret', (_event, ...secret) =>
      this.#change(service.library.clearSecret(...secret)),
    )
    handleIpcInvoke('connectors-set-oauth-client', (_event, id, client) =>
      this.#change(service.library.setOauthClientCredentials(id, client)),
    )
    handleIpcInvoke('connectors-import-registration', (_event, input, meta) =>
      this.#change(service.library.importRegistration(input, meta)),
    )
    handleIpcInvoke('connectors-set-remote-meta', (_event, id, meta) =>
      this.#change(service.library.setRemoteMeta(id, meta)),
    )
    handleIpcInvoke('connectors-test', (_event, id) => this.#showBusy(service.testConnection(id)))
    handleIpcInvoke('connectors-sign-in', (_event, id) => this.#showBusy(service.signIn(id)))
    handleIpcInvoke('connectors-cancel-sign-in', (_event, id) => service.cancelSignIn(id))
    handleIpcInvoke('connectors-sign-out', (_event, id) => this.#change(service.signOut(id)))
  }

  /** Tells both windows that something has changed. */
  announce(): void {
    tellWindows(this.#parts.windows, 'connectors-changed')
  }

  /** Windows show what goes on, also those that didn't ask for it. */
  async #showBusy<Result>(working: Promise<Result>): Promise<Result> {
    this.announce()
    return working.finally(() => this.announce())
  }

  async #change<Result>(changing: Promise<Result>): Promise<Result> {
    const result = await changing
    this.announce()
    return result
  }
}

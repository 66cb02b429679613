import { EventEmitter } from 'node:events'
import { runtime } from '../runtime.ts'
import { type PermissionCheckHandler, type PermissionRequestHandler, Permissions } from './permissions.ts'
import { protocol } from './protocol.ts'
import { WebRequest } from './web-request.ts'

interface SessionEvents {
  /** Which requests have to wait for the application has changed. */
  filters: []
}

/** The profile that windows share: storage, permissions, request headers. */
export class Session extends EventEmitter<SessionEvents> {
  readonly webRequest = new WebRequest(() => this.emit('filters'))
  readonly permissions = new Permissions()
  readonly protocol = protocol

  setPermissionRequestHandler(handler: PermissionRequestHandler | null): void {
    this.permissions.setRequestHandler(handler)
  }

  setPermissionCheckHandler(handler: PermissionCheckHandler | null): void {
    this.permissions.setCheckHandler(handler)
  }

  async clearStorageData(options: { origin?: string } = {}): Promise<void> {
    if (!options.origin) await runtime.chromium.connection.send('Storage.clearCookies')
    const origin = options.origin ? runtime.addresses.toBrowser(options.origin) : '*'
    await runtime.chromium.onAnyPage('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  }
}

export const defaultSession = new Session()

import { createHash } from 'node:crypto'
import { lookup } from 'node:dns/promises'
import { EventEmitter } from 'node:events'
import { isIPv6 } from 'node:net'
import { defaultProfile, passingProfile } from '../chromium/chromium.ts'
import { eventWith } from '../lib/event.ts'
import { runtime } from '../runtime.ts'
import { type DownloadItem, Downloads } from './downloads.ts'
import { type PermissionCheckHandler, type PermissionRequestHandler, Permissions } from './permissions.ts'
import { Protocol } from './protocol.ts'
import { WebRequest } from './web-request.ts'

interface SessionEvents {
  /** Which requests have to wait for the application has changed. */
  filters: []
  /** A page wants to save a file; people are asked where, unless somebody prevents it. */
  'will-download': [event: object, item: DownloadItem, contents: object]
}

/** Kinds of storage that the browser names in another way than Electron. */
const browserNames: Readonly<Record<string, string>> = {
  cachestorage: 'cache_storage',
  filesystem: 'file_systems',
  localstorage: 'local_storage',
  serviceworkers: 'service_workers',
  shadercache: 'shader_cache',
}

/** What the pages of one profile of the browser share: storage, permissions, request headers. */
export class Session extends EventEmitter<SessionEvents> {
  readonly profile: string
  readonly webRequest = new WebRequest(() => this.emit('filters'))
  readonly permissions = new Permissions()
  readonly downloads = new Downloads((item, contents) => {
    const event = eventWith({})
    this.emit('will-download', event, item, contents)
    return !event.defaultPrevented
  })
  readonly protocol = new Protocol(() => this.emit('filters'))

  constructor(profile: string) {
    super()
    this.profile = profile
  }

  setPermissionRequestHandler(handler: PermissionRequestHandler | null): void {
    this.permissions.setRequestHandler(handler)
  }

  setPermissionCheckHandler(handler: PermissionCheckHandler | null): void {
    this.permissions.setCheckHandler(handler)
  }

  async resolveHost(host: string) {
    const found = await lookup(host, { all: true })
    return {
      endpoints: found.map(({ address }) => ({
        address,
        family: isIPv6(address) ? ('ipv6' as const) : ('ipv4' as const),
      })),
    }
  }

  async clearStorageData(options: { origin?: string; storages?: readonly string[] } = {}): Promise<void> {
    const origin = options.origin ? runtime.addresses.toBrowser(options.origin) : '*'
    const storageTypes = options.storages?.map((storage) => browserNames[storage] ?? storage).join() ?? 'all'
    const clearsCookies = !options.origin && (options.storages?.includes('cookies') ?? true)
    await runtime.chromium.onAnyPage(this.profile, [
      ...(clearsCookies ? [['Network.clearBrowserCookies'] as const] : []),
      ['Storage.clearDataForOrigin', { origin, storageTypes }],
    ])
  }

  async clearCache(): Promise<void> {
    await runtime.chromium.onAnyPage(this.profile, [['Network.clearBrowserCache']])
  }

  /** Names and passwords that a site asked for by its own means; here nobody can type any. */
  async clearAuthCache(): Promise<void> {
    // So none are kept.
  }
}

export const defaultSession = new Session(defaultProfile)
const sessions = new Map([['', defaultSession]])

/** What begins with "persist:" is kept from one run to the next. */
export const fromPartition = (partition: string): Session => {
  const known = sessions.get(partition)
  if (known) return known
  // The name may hold anything, and people may look alike in the part that a folder's name can hold.
  const letters = createHash('sha256').update(partition).digest('hex').slice(0, 32)
  const session = new Session(`${partition.startsWith('persist:') ? 'Partition ' : passingProfile}${letters}`)
  sessions.set(partition, session)
  return session
}

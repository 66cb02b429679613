/** The browser's names for what applications know under another one. */
const browserNames: Readonly<Record<string, readonly string[]>> = {
  'clipboard-read': ['clipboardReadWrite'],
  'clipboard-sanitized-write': ['clipboardSanitizedWrite'],
  'display-capture': ['displayCapture'],
  geolocation: ['geolocation'],
  'idle-detection': ['idleDetection'],
  keyboardLock: ['keyboardLock'],
  'local-fonts': ['localFonts'],
  'local-network': ['localNetwork'],
  'local-network-access': ['localNetworkAccess'],
  'loopback-network': ['loopbackNetwork'],
  midi: ['midi'],
  midiSysex: ['midiSysex'],
  notifications: ['notifications'],
  'persistent-storage': ['durableStorage'],
  pointerLock: ['pointerLock'],
  'screen-wake-lock': ['wakeLockScreen'],
  sensors: ['sensors'],
  'speaker-selection': ['speakerSelection'],
  'storage-access': ['storageAccess'],
  'window-management': ['windowManagement'],
}
const mediaNames = { audio: 'audioCapture', video: 'videoCapture' } as const

export type PermissionRequestHandler = (
  contents: never,
  permission: never,
  answer: (granted: boolean) => void,
  details: never,
) => void
export type PermissionCheckHandler = (
  contents: never,
  permission: never,
  origin: string,
  details: never,
) => boolean

type AnyRequest = (
  contents: object,
  permission: string,
  answer: (granted: boolean) => void,
  details: object,
) => void
type AnyCheck = (contents: object, permission: string, origin: string, details: object) => boolean

export interface Asker {
  readonly contents: object
  readonly url: string
  readonly isMainFrame: boolean
}

/**
 * What pages may do. The browser asks the user unless it knows the answer beforehand, so the application's
 * handlers are asked when a page is about to load, once for each origin.
 */
export class Permissions {
  #request: AnyRequest | undefined
  #check: AnyCheck | undefined
  #decided = new Map<string, Promise<readonly string[]>>()

  setRequestHandler(handler: PermissionRequestHandler | null): void {
    this.#request = (handler as AnyRequest | null) ?? undefined
    this.#decided.clear()
  }

  setCheckHandler(handler: PermissionCheckHandler | null): void {
    this.#check = (handler as AnyCheck | null) ?? undefined
    this.#decided.clear()
  }

  /** Whether the permission is given now; without a handler it is. */
  ask(asker: Asker, permission: string, details: object = {}): Promise<boolean> {
    const { contents, url: requestingUrl, isMainFrame } = asker
    const handler = this.#request
    if (!handler) return Promise.resolve(true)
    return new Promise((resolve) =>
      handler(contents, permission, resolve, { requestingUrl, isMainFrame, ...details }),
    )
  }

  /** The browser's names of everything that a page of this origin gets; undefined when that is known to it. */
  newlyGranted(asker: Asker, origin: string): Promise<readonly string[]> | undefined {
    const key = `${asker.isMainFrame} ${origin}`
    if (this.#decided.has(key)) return undefined
    const decision = this.#decide(asker, origin)
    this.#decided.set(key, decision)
    return decision
  }

  async #decide(asker: Asker, origin: string): Promise<readonly string[]> {
    const granted = async (permission: string, details: object): Promise<boolean> =>
      (this.#check?.(asker.contents, permission, origin, { requestingUrl: asker.url, ...details }) ?? true) &&
      (await this.ask(asker, permission, details))
    const media = Object.entries(mediaNames).map(async ([mediaType, name]) =>
      (await granted('media', { mediaType, mediaTypes: [mediaType], securityOrigin: `${origin}/` }))
        ? [name]
        : [],
    )
    const others = Object.entries(browserNames).map(async ([permission, names]) =>
      (await granted(permission, {})) ? names : [],
    )
    return (await Promise.all([...media, ...others])).flat()
  }
}

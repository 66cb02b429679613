import type { SchemeHandler } from '../chromium/scheme-server.ts'
import { runtime } from '../runtime.ts'

interface CustomScheme {
  readonly scheme: string
  readonly privileges?: {
    readonly standard?: boolean
    readonly secure?: boolean
    readonly bypassCSP?: boolean
    readonly allowServiceWorkers?: boolean
    readonly supportFetchAPI?: boolean
    readonly corsEnabled?: boolean
    readonly stream?: boolean
    readonly codeCache?: boolean
  }
}

/** Schemes of the application's own. All of them are standard and secure, as web pages need them. */
export const protocol = {
  registerSchemesAsPrivileged(schemes: CustomScheme[]): void {
    if (runtime.isReady)
      throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
    for (const { scheme } of schemes) runtime.addresses.register(scheme)
  },

  handle(scheme: string, handler: SchemeHandler): void {
    if (runtime.server.handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`)
    if (!runtime.addresses.schemes.includes(scheme))
      throw new Error(`The scheme ${scheme} must be registered as privileged before the application is ready`)
    runtime.server.handlers.set(scheme, handler)
  },

  unhandle(scheme: string): void {
    if (!runtime.server.handlers.delete(scheme)) throw new Error(`Failed to unregister protocol: ${scheme}`)
  },

  isProtocolHandled(scheme: string): boolean {
    return runtime.server.handlers.has(scheme) || ['http', 'https', 'file', 'data', 'blob'].includes(scheme)
  },
}

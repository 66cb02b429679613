import { pageValues } from '#renderer/messaging'
import { type BuildMarks, getAuthRedirectUri, getTavicorClientId } from '#shared/session'
import type { Clients } from './cloud-clients.ts'

declare global {
  interface Window extends BuildMarks {}
}

let code: typeof import('./cloud-clients.ts') | undefined
let connected: Clients | undefined

/** Fetches what talks to the cloud. The first call would do so too, but it can be spared the wait. */
export const prepareCloud = async (): Promise<void> => {
  code ??= await import('./cloud-clients.ts')
}

type Methods = Record<PropertyKey, (...args: unknown[]) => Promise<unknown>>

/** Passes calls on to a client, once its code is there: the first page of a window doesn't wait for it. */
const onDemand = <Name extends keyof Clients>(name: Name): Clients[Name] => {
  const call = (method: PropertyKey, args: unknown[]): Promise<unknown> | undefined => {
    if (!code) return prepareCloud().then(() => call(method, args))
    connected ??= code.connect()
    return (connected[name] as unknown as Methods)[method]?.(...args)
  }
  return new Proxy({} as Clients[Name], {
    get:
      (_, method) =>
      (...args: unknown[]) =>
        call(method, args),
  })
}

const clients: Clients = {
  account: onDemand('account'),
  devices: onDemand('devices'),
  profiles: onDemand('profiles'),
  controls: onDemand('controls'),
  models: onDemand('models'),
  organizations: onDemand('organizations'),
  skills: onDemand('skills'),
  mcpServers: onDemand('mcpServers'),
  usage: onDemand('usage'),
}

/** The calls of the cloud by what they concern; they carry the access token of this window's storage. */
export const cloud = (): Clients => clients

export const clientId = (): string => getTavicorClientId(pageValues().config, window)

/** Where the cloud's sign-in page sends the person back to. */
export const redirectUri = (): string => getAuthRedirectUri(pageValues().config, window)

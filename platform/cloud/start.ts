import { Accounts } from './accounts/index.ts'
import { LocalServer, Router } from './http/index.ts'
import {
  addSessionRoutes,
  Codes,
  defaultLifetimes,
  type Lifetimes,
  Sessions,
  Signer,
} from './session/index.ts'
import { addSignInPages, Remembered } from './sign-in-pages/index.ts'
import { Store } from './store/index.ts'

export interface CloudOptions {
  /** 0 takes any free port. */
  readonly port: number
  /** Everything the cloud keeps is in this folder. */
  readonly dataFolder: string
  readonly clock?: () => number
  readonly lifetimes?: Partial<Lifetimes>
}

/** The running cloud, with the means to let it behave as a distant service does on a bad day. */
export interface Cloud {
  readonly url: string
  /** Requests that arrived so far, by path. */
  readonly requestCounts: Readonly<Record<string, number>>
  /** Refuses all connections from now on, or takes them again at the same address. */
  setReachable(isReachable: boolean): Promise<void>
  /** Carries requests out at once and holds every answer back for so long. */
  delayAnswers(milliseconds: number): void
  close(): Promise<void>
}

export const startCloud = async (options: CloudOptions): Promise<Cloud> => {
  const { port, dataFolder, clock = Date.now } = options
  const lifetimes: Lifetimes = { ...defaultLifetimes, ...options.lifetimes }
  const store = new Store(dataFolder)
  const signer = await Signer.open(store)
  const accounts = await Accounts.open(store, clock)
  const sessions = await Sessions.open(store, { signer, clock, lifetimes })
  const codes = new Codes(clock, lifetimes.codeMs)
  const remembered = new Remembered({ accounts, signer, clock, lifetimeMs: lifetimes.rememberedMs })

  const router = new Router()
  addSessionRoutes(router, codes, sessions)
  addSignInPages(router, { accounts, codes, remembered })

  const server = new LocalServer(port, (request) => router.handle(request))
  await server.open()
  return {
    get url() {
      return server.url
    },
    get requestCounts() {
      return server.requestCounts
    },
    setReachable: (isReachable) => (isReachable ? server.open() : server.close()),
    delayAnswers: (milliseconds) => server.delayAnswers(milliseconds),
    async close() {
      await server.close()
      await store.settled()
    },
  }
}

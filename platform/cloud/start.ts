import { join } from 'node:path'
import type { PendingTerms } from '#shared/cloud'
import type { DevicePlatform } from '#shared/devices'
import { DefaultVoiceLocale } from '#shared/localization'
import { LLAMA_BUILDS_PATH } from '#shared/models'
import { WHISPER_BUILDS_PATH } from '#shared/speech'
import { Accounts, addAccountRoutes, localesOf } from './accounts/index.ts'
import { firstProfile, PublicProfiles, stableId } from './catalogue/index.ts'
import { addControlRoutes, OwnPhrases } from './controls/index.ts'
import { addDateService } from './date-service/index.ts'
import { addDeviceRoutes, Devices, DeviceTokens } from './devices/index.ts'
import { addRuntimeFiles, type DownloadConditions, Downloads } from './downloads/index.ts'
import { LocalServer, Router } from './http/index.ts'
import { Hub, type Timing } from './hub/index.ts'
import { addMailbox, Mailbox } from './mailbox/index.ts'
import { addModelRoutes, ModelLibrary } from './models/index.ts'
import { addNotificationRoutes, Notifications } from './notifications/index.ts'
import {
  addNewOrganizationPage,
  addOrganizationRoutes,
  addOrganizationRulesPage,
  Organizations,
} from './organizations/index.ts'
import { addOutsidePages } from './outside-pages/index.ts'
import { addJoiningPage, PracticeOrganization } from './practice-organization/index.ts'
import { addPracticeWeb } from './practice-web/index.ts'
import { Presence } from './presence/index.ts'
import { addProfileRoutes, Profiles, Shares } from './profiles/index.ts'
import {
  addRegistryRoutes,
  addReviewPage,
  kinds,
  offerFromStart,
  openShelf,
  Registry,
  Reviews,
  SkillPackages,
} from './registries/index.ts'
import { addRemotePage, findPageFolder } from './remote-page/index.ts'
import {
  addSessionRoutes,
  Codes,
  defaultLifetimes,
  type Lifetimes,
  Sessions,
  Signer,
  type User,
  UserApi,
} from './session/index.ts'
import { addSignInPages, Remembered } from './sign-in-pages/index.ts'
import { Store } from './store/index.ts'
import { addUpdateFeed } from './updates/index.ts'
import { addUsageRoutes, Feedback } from './usage/index.ts'
import { addVisionModels } from './vision-models/index.ts'
import { addVoiceModels, VoiceModels } from './voice-models/index.ts'
import { addWhisperModels } from './whisper-models/index.ts'

export interface CloudOptions {
  /** 0 takes any free port. */
  readonly port: number
  /** Everything the cloud keeps is in this folder. */
  readonly dataFolder: string
  /** A folder of the person's own with language models to offer, beside those in the data folder. */
  readonly modelFolder?: string
  readonly clock?: () => number
  readonly lifetimes?: Partial<Lifetimes>
  /** Terms of service that everybody has to accept. */
  readonly terms?: PendingTerms
  /** When the hub gives signs of life, and when it misses those of a client. */
  readonly hubTiming?: Timing
}

/** The running cloud, with the means to let it behave as a distant service does on a bad day. */
export interface Cloud {
  readonly url: string
  /** Requests that arrived so far, by path. */
  readonly requestCounts: Readonly<Record<string, number>>
  /** Refuses all connections from now on, or takes them again at the same address. */
  setReachable(isReachable: boolean): Promise<void>
  /** Cuts every real-time connection and refuses new ones, or takes them again; the rest goes on. */
  setHubReachable(isReachable: boolean): void
  /** Lets downloads be slow, break off or fail, from the next one on. */
  setDownloads(conditions: DownloadConditions): void
  /** Carries requests out at once and holds every answer back, for milliseconds or until something has happened. */
  delayAnswers(delay: number | Promise<unknown>): void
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
  addOutsidePages(router)
  addUpdateFeed(router, join(dataFolder, 'updates'))

  const downloads = new Downloads()
  addRuntimeFiles(router, downloads, LLAMA_BUILDS_PATH, join(dataFolder, 'runtimes'))
  addRuntimeFiles(router, downloads, WHISPER_BUILDS_PATH, join(dataFolder, 'whisper-runtimes'))
  addWhisperModels(router, downloads, join(dataFolder, 'whisper-models'))

  const voiceModels = new VoiceModels(join(dataFolder, 'voice-models'), () => server.url)
  addVoiceModels(router, voiceModels, downloads)
  addVisionModels(router, downloads)

  const presence = new Presence()
  sessions.onEnd((id) => presence.dismissSession(id))
  const shares = await Shares.open(store, clock)
  const phrases = await OwnPhrases.open(store)
  const notifications = await Notifications.open(store, clock)
  const feedback = await Feedback.open(store)
  const mailbox = await Mailbox.open(store, clock)
  const organizations = await Organizations.open(store, {
    accounts,
    mailbox,
    clock,
    origin: () => server.url,
  })
  const profiles = await Profiles.open(store, organizations, clock)
  const packages = new SkillPackages({
    folder: join(dataFolder, 'skill-packages'),
    signer,
    clock,
    origin: () => server.url,
  })
  packages.addRoutes(router, downloads)
  const shelves = {
    skills: await openShelf(store, kinds.skills),
    connectors: await openShelf(store, kinds.connectors),
  }
  const registryParts = { accounts, organizations, packages, clock }
  const skills = new Registry(shelves.skills, registryParts)
  const connectors = new Registry(shelves.connectors, registryParts)
  const reviews = new Reviews({
    shelves: Object.values(shelves),
    accounts,
    mailbox,
    notifications,
    clock,
  })
  addReviewPage(router, { reviews, packages })
  addJoiningPage(router, new PracticeOrganization({ accounts, organizations, profiles, skills }))
  addMailbox(router, mailbox)
  addNewOrganizationPage(router, { accounts, organizations, presence })
  addOrganizationRulesPage(router, organizations, presence)
  const localeOf = (accountId: string) => {
    const account = accounts.get(accountId)
    return account ? localesOf(account).defaultVoiceLocale : DefaultVoiceLocale
  }
  const devices = await Devices.open(store, { clock, presence, profiles, localeOf })
  const tokens = new DeviceTokens(signer, devices, sessions)
  const hub = new Hub({ devices, tokens, presence, sessions, timing: options.hubTiming })
  hub.addRoutes(router)

  /** Newcomers find a profile to try; everybody's next computer starts with the first one they have. */
  const firstProfileOf = async (user: User, platform: DevicePlatform): Promise<string | null> => {
    const { accountId } = user
    const account = accounts.get(accountId)
    if (account && !account.hasFirstProfile) {
      const { defaultVoiceLocale } = localesOf(account)
      const id = stableId('first', accountId)
      presence.tell(
        user,
        'ProfileCreated',
        await profiles.create(accountId, firstProfile(defaultVoiceLocale, platform), id),
      )
      await accounts.update(accountId, { hasFirstProfile: true })
    }
    return profiles.of(accountId).find(({ organizationId }) => !organizationId)?.id ?? null
  }
  const forget = async (accountId: string): Promise<void> => {
    const all = [
      devices,
      profiles,
      shares,
      phrases,
      notifications,
      feedback,
      organizations,
      skills,
      connectors,
    ]
    for (const records of all) await records.forget(accountId)
  }

  const api = new UserApi(router, sessions)
  const isMember = (accountId: string) => organizations.membershipsOf(accountId).length > 0
  addAccountRoutes(api, { accounts, sessions, presence, voiceModels, terms: options.terms, isMember, forget })
  addOrganizationRoutes(api, { organizations, presence })
  addRegistryRoutes(api, { skills, connectors })
  addDeviceRoutes(router, api, { devices, tokens, presence, firstProfileOf, origin: () => server.url })
  addProfileRoutes(api, { profiles, shares, catalogue: new PublicProfiles(), presence })
  addControlRoutes(api, { devices, phrases, presence })
  const library = new ModelLibrary([
    join(dataFolder, 'models'),
    ...(options.modelFolder ? [options.modelFolder] : []),
  ])
  addModelRoutes(router, api, { library, downloads, origin: () => server.url })
  addNotificationRoutes(api, notifications)
  addUsageRoutes(api, feedback)
  addRemotePage(router, findPageFolder(import.meta.dirname))
  addPracticeWeb(router)
  addDateService(router)

  const server = new LocalServer(port, {
    answer: (request) => router.handle(request),
    upgrade: (...connection) => hub.upgrade(...connection),
    isKnown: (headers) => api.userOf(headers) !== null,
  })
  await server.open()
  await offerFromStart({ ...shelves, packages, clock, origin: server.url })
  return {
    get url() {
      return server.url
    },
    get requestCounts() {
      return server.requestCounts
    },
    setReachable: (isReachable) => (isReachable ? server.open() : server.close()),
    setHubReachable: (isReachable) => hub.setReachable(isReachable),
    setDownloads(conditions) {
      downloads.conditions = conditions
    },
    delayAnswers: (delay) => server.delayAnswers(delay),
    async close() {
      presence.end()
      await server.close()
      await store.settled()
    },
  }
}

import { createLogger } from '#main/node'
import type { RestClient } from '#shared/cloud'
import type { UserAuthData } from '#shared/ipc'
import type { Transcription, VirtualDeviceData } from './documents.ts'
import type { JsonStore } from './json-store.ts'
import { LocalDataService } from './local-data-service.ts'
import type { TokenSeal } from './token-seal.ts'

const logger = createLogger('[LocalStores]:')

/** The sign-in as it was last reported; the start-up learns from it whose data to load. */
export class UserAuthDataService extends LocalDataService<'userAuthData'> {
  readonly #seal: TokenSeal
  readonly #client: Pick<RestClient, 'overrideToken'>

  constructor(store: JsonStore, seal: TokenSeal, client: Pick<RestClient, 'overrideToken'>) {
    super(store, 'userAuthData', null)
    this.#seal = seal
    this.#client = client
  }

  /** Takes effect at once; the save runs behind it. */
  updateAuthInfo(record: UserAuthData): void {
    this.data = record
    this.#client.overrideToken(record.access_token)
    this.saveData().catch((error) => logger.error('The sign-in could not be saved', error))
  }

  override forgetData() {
    this.#client.overrideToken('')
    return super.forgetData()
  }

  protected override toStored(data: UserAuthData | null) {
    return this.#withTokens(data, (token) => this.#seal.seal(token))
  }

  protected override fromStored(data: UserAuthData | null) {
    return this.#withTokens(data, (token) => this.#seal.open(token))
  }

  #withTokens(data: UserAuthData | null, change: (token: string) => string): UserAuthData | null {
    return (
      data && { ...data, access_token: change(data.access_token), refresh_token: change(data.refresh_token) }
    )
  }
}

export class VirtualDeviceService extends LocalDataService<'userVirtualDevice'> {
  readonly #seal: TokenSeal

  constructor(store: JsonStore, seal: TokenSeal) {
    super(store, 'userVirtualDevice', { device: null, token: null })
    this.#seal = seal
  }

  protected override toStored(data: VirtualDeviceData) {
    return { ...data, token: data.token && this.#seal.seal(data.token) }
  }

  protected override fromStored(data: VirtualDeviceData) {
    return { ...data, token: data.token && this.#seal.open(data.token) }
  }
}

/** What was transcribed, newest first. */
export class TranscriptionHistoryService extends LocalDataService<'transcriptionHistory'> {
  constructor(store: JsonStore) {
    super(store, 'transcriptionHistory', [])
  }

  addTranscription(record: Transcription) {
    return this.updateData((records) => [record, ...records])
  }

  updateTranscription(id: string, changes: Partial<Transcription>) {
    const modifiedDate = new Date().toISOString()
    return this.updateData((records) => {
      if (!records.some((record) => record.id === id)) return records
      return records.map((record) => (record.id === id ? { ...record, ...changes, modifiedDate } : record))
    })
  }

  deleteTranscription(id: string) {
    return this.updateData((records) => records.filter((record) => record.id !== id))
  }

  getTranscription(id: string): Transcription | undefined {
    return this.data.find((record) => record.id === id)
  }
}

export const createLocalStores = (
  store: JsonStore,
  seal: TokenSeal,
  client: Pick<RestClient, 'overrideToken'>,
) => ({
  deviceProfileService: new LocalDataService(store, 'deviceProfiles', []),
  userDeviceService: new LocalDataService(store, 'userDevices', []),
  membershipService: new LocalDataService(store, 'organizationMemberships', []),
  virtualDeviceService: new VirtualDeviceService(store, seal),
  userAuthDataService: new UserAuthDataService(store, seal, client),
  transcriptionHistoryService: new TranscriptionHistoryService(store),
})

export type LocalStores = ReturnType<typeof createLocalStores>

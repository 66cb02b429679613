import { createStore } from 'zustand/vanilla'
import {
  type ApiResult,
  DeviceClient,
  ProfileClient,
  type RemoteControl,
  type WorkflowRemoteQuestion,
  type WorkflowRemoteStatus,
} from '#shared/cloud'
import {
  type DeviceProfileChoice,
  GLOBAL_CONTROLS,
  type Macro,
  type ProfileUpdateModel,
  type UserDevice,
  type UserDeviceProfile,
} from '#shared/devices'
import { createUUID, firstCharacters } from '#shared/lib'
import { MAX_PHRASE_LENGTH } from '#shared/limits'
import type { PeerMessage } from '#shared/remote-control'
import { DirectConnection, type DirectState } from './direct.ts'
import { Hub, HubAwayError } from './hub.ts'
import type { Session } from './session.ts'
import { locale, texts } from './texts.ts'

/** How messages travel to the device. */
export type Way = 'cloud' | 'direct'

export interface Activity {
  readonly id: string
  readonly at: Date
  readonly kind: 'sent' | 'failed' | 'news'
  readonly text: string
}

export interface DeviceWorkflow {
  readonly status?: WorkflowRemoteStatus
  readonly question?: WorkflowRemoteQuestion
}

export interface RemoteState {
  readonly isLoaded: boolean
  readonly devices: readonly UserDevice[]
  readonly profiles: readonly UserDeviceProfile[]
  readonly publicProfiles: readonly UserDeviceProfile[]
  readonly chosenId: string | null
  readonly isHubConnected: boolean
  readonly way: Way
  readonly direct: DirectState
  readonly workflows: Readonly<Record<string, DeviceWorkflow>>
  readonly activity: readonly Activity[]
}

const MAX_ACTIVITY = 50
/** Of each message as the list repeats it: what became of it stands behind, and must be seen. */
const MAX_REPEATED = 200

/** How a message goes to the device: over the hub, and to it directly. */
type Ways = [overHub: (deviceId: string) => Promise<void>, overPeer: (direct: DirectConnection) => void]

export const nameOf = ({ nameOverride, device }: UserDevice): string => nameOverride || device.name

/** Everything that the page knows of the account, and all that it can have a device do. */
export class Remote {
  readonly store = createStore<RemoteState>(() => ({
    isLoaded: false,
    devices: [],
    profiles: [],
    publicProfiles: [],
    chosenId: null,
    isHubConnected: false,
    way: 'cloud',
    direct: 'closed',
    workflows: {},
    activity: [],
  }))
  readonly #hub: Hub
  readonly #devices: DeviceClient
  readonly #profiles: ProfileClient
  #direct: DirectConnection | null = null

  constructor(session: Session) {
    this.#devices = new DeviceClient(session.rest)
    this.#profiles = new ProfileClient(session.rest)
    this.#hub = new Hub(
      () => session.accessToken,
      (isHubConnected) => {
        this.store.setState({ isHubConnected })
        // Whatever changed while the hub was away was told to nobody here.
        if (isHubConnected) void this.#load()
      },
      // Such as after a new password.
      () => session.renew(),
    )
    this.#listen()
  }

  start(): void {
    void this.#load()
    void this.#hub.start()
  }

  choose(chosenId: string): void {
    if (chosenId === this.store.getState().chosenId) return
    this.store.setState({ chosenId })
    this.#direct?.close()
    this.#direct = null
    if (this.store.getState().way === 'direct') void this.connectDirectly()
    void this.#loadCatalogue()
  }

  chooseWay(way: Way): void {
    this.store.setState({ way })
    if (way === 'direct' && this.store.getState().direct === 'closed') void this.connectDirectly()
  }

  async connectDirectly(): Promise<void> {
    const deviceId = this.store.getState().chosenId
    if (!deviceId) return
    this.#direct?.close()
    const { data } = await this.#devices.getDeviceToken(deviceId)
    if (!data) return this.#note('failed', texts.error)
    const direct = new DirectConnection({
      hub: this.#hub,
      deviceId,
      deviceToken: data.token,
      onChange: (state) => {
        if (this.#direct === direct) this.store.setState({ direct: state })
      },
    })
    this.#direct = direct
    await direct.open().catch((error: Error) => {
      direct.close()
      this.#note('failed', reasonOf(error))
    })
  }

  sendCommand(command: string): Promise<boolean> {
    return this.#sendPhrase(
      command,
      `${texts.command}: ${command}`,
      (id) => this.#hub.invoke('SendCommandToDevice', id, command),
      (direct) => direct.send({ type: 'command', command }),
    )
  }

  sendMacro(macro: Macro): Promise<boolean> {
    const command = macro.commands[0] ?? macro.name ?? ''
    const sent = { ...macro, issuedAt: new Date().toISOString() }
    return this.#send(
      macro.name || command,
      (id) => this.#hub.invoke('SendCommandMacroToDevice', id, command, sent),
      (direct) => direct.send({ type: 'macro', command, macro: sent }),
    )
  }

  typeText(text: string): Promise<boolean> {
    return this.#sendPhrase(
      text,
      `${texts.text}: ${text}`,
      (id) => this.#hub.invoke('SendTextToDevice', id, text),
      // A peer takes commands and macros only, so the text travels as the one step of a macro.
      (direct) => direct.send(macroMessage({ eventType: 'Type', typedPhrase: text })),
    )
  }

  runControl(control: RemoteControl): Promise<boolean> {
    const { appInterfaceControlId, additionalCommandValue } = control
    return this.#send(
      [`${texts.control}: ${appInterfaceControlId}`, additionalCommandValue].filter(Boolean).join(' – '),
      (id) => this.#hub.invoke('SendAppInterfaceCommandToDevice', id, control),
      (direct) =>
        direct.send(
          macroMessage({
            eventType: 'DeviceTypeCustomAction',
            deviceTypeCustomActionId: appInterfaceControlId,
            deviceTypeId: GLOBAL_CONTROLS,
            additionalInputContent: additionalCommandValue,
          }),
        ),
    )
  }

  /** Workflows are steered over the hub whichever way was chosen: a peer has no messages for them. */
  startWorkflow(prompt: string): Promise<boolean> {
    return this.#sendOverHub(`${texts.startWorkflow}: ${prompt}`, (id) =>
      this.#hub.invoke('StartWorkflowOnDevice', id, { prompt }),
    )
  }

  stopWorkflow(): Promise<boolean> {
    return this.#sendOverHub(texts.stopWorkflow, (id) => this.#hub.invoke('StopWorkflowOnDevice', id))
  }

  askForStatus(): Promise<boolean> {
    return this.#sendOverHub(texts.askStatus, (id) => this.#hub.invoke('RequestWorkflowStatusFromDevice', id))
  }

  answer(requestId: string, answers: Record<string, string>): Promise<boolean> {
    return this.#sendOverHub(texts.answer, (id) =>
      this.#hub.invoke('SendWorkflowInputToDevice', id, { requestId, answers }),
    )
  }

  async chooseProfile(profile: UserDeviceProfile): Promise<void> {
    const { chosenId } = this.store.getState()
    if (!chosenId || !profile.id) return
    const choice: DeviceProfileChoice = profile.isPublic
      ? { defaultProfileId: profile.id }
      : { customProfileId: profile.id }
    const device = this.#saved(await this.#devices.updateDeviceProfile(chosenId, choice), profile.name)
    if (device) this.#putDevice(device)
  }

  /** Adds a phrase that types a text to one of the user's own profiles. */
  async addPhrase(profile: UserDeviceProfile, phrase: string, typedPhrase: string): Promise<boolean> {
    const { configuration, id = '', ...rest } = profile
    const macro: Macro = {
      id: createUUID(),
      name: phrase,
      commands: [phrase.trim().toLowerCase()],
      events: [{ eventType: 'Type', typedPhrase }],
    }
    const model = {
      ...rest,
      configuration: { ...configuration, macros: [...configuration.macros, macro] },
    } as unknown as ProfileUpdateModel
    const saved = this.#saved(await this.#profiles.updateProfile(id, model), `${profile.name}: ${phrase}`)
    if (saved) this.#putProfile(saved)
    return saved !== null
  }

  #listen(): void {
    const hub = this.#hub
    hub.on('DeviceAdded', (device) => this.#putDevice(device))
    hub.on('DeviceUpdated', (device) => this.#putDevice(device))
    hub.on('DeviceDeleted', (id) => {
      const devices = this.store.getState().devices.filter((device) => device.id !== id)
      this.#setDevices(devices)
    })
    hub.on('ProfileCreated', (profile) => this.#putProfile(profile))
    hub.on('ProfileUpdated', (profile) => this.#putProfile(profile))
    hub.on('ProfileDeleted', (id) => {
      this.store.setState(({ profiles }) => ({ profiles: profiles.filter((profile) => profile.id !== id) }))
    })
    hub.on('PeerConnectionAnswer', (_peerId, answer) => void this.#direct?.takeAnswer(answer))
    hub.on('PeerConnectionIceCandidate', (_peerId, candidate) => void this.#direct?.takeCandidate(candidate))
    hub.onReport('WorkflowStatus', (id, status) => this.#putWorkflow(id, { status }))
    hub.onReport('WorkflowQuestion', (id, question) => this.#putWorkflow(id, { question }))
    hub.onReport('WorkflowQuestionCleared', (id) => this.#putWorkflow(id, { question: undefined }))
  }

  async #load(): Promise<void> {
    const [devices, profiles] = await Promise.all([
      this.#devices.getDevices(),
      this.#profiles.getDeviceProfiles(),
    ])
    if (!devices.data || !profiles.data) return
    this.store.setState({ isLoaded: true, profiles: profiles.data })
    this.#setDevices(devices.data)
  }

  /** Public profiles differ between the systems. */
  async #loadCatalogue(): Promise<void> {
    const { devices, chosenId } = this.store.getState()
    const platform = devices.find(({ id }) => id === chosenId)?.platform ?? 'generic'
    const query = { skip: 0, take: 100, isHidden: false, platform }
    const { data } = await this.#profiles.getPublicProfiles(query)
    if (data && this.store.getState().chosenId === chosenId) this.store.setState({ publicProfiles: data })
  }

  /** No device takes more at once, and over a direct connection none would say so. */
  #sendPhrase(phrase: string, what: string, ...ways: Ways): Promise<boolean> {
    if (phrase.length <= MAX_PHRASE_LENGTH) return this.#send(what, ...ways)
    const count = new Intl.NumberFormat(locale).format(MAX_PHRASE_LENGTH)
    this.#note('failed', `${brief(what)} – ${texts.tooLong.replace('{count}', count)}`)
    return Promise.resolve(false)
  }

  #send(what: string, ...[overHub, overPeer]: Ways): Promise<boolean> {
    const { way, direct } = this.store.getState()
    if (way === 'cloud') return this.#sendOverHub(what, overHub)
    if (!this.#direct || direct !== 'open') {
      this.#note('failed', `${brief(what)} – ${texts.directClosed}`)
      return Promise.resolve(false)
    }
    overPeer(this.#direct)
    this.#note('sent', brief(what))
    return Promise.resolve(true)
  }

  async #sendOverHub(what: string, invoke: (deviceId: string) => Promise<void>): Promise<boolean> {
    const { chosenId } = this.store.getState()
    if (!chosenId) return false
    try {
      await invoke(chosenId)
      this.#note('sent', brief(what))
      return true
    } catch (error) {
      this.#note('failed', `${brief(what)} – ${reasonOf(error as Error)}`)
      return false
    }
  }

  #saved<Data>({ data, errors }: ApiResult<Data>, what: string): Data | null {
    this.#note(data ? 'news' : 'failed', data ? `${texts.saved}: ${what}` : errors.flat().join(' '))
    return data ?? null
  }

  #putDevice(device: UserDevice): void {
    const { devices } = this.store.getState()
    const before = devices.find(({ id }) => id === device.id)
    if (before?.isConnected !== device.isConnected) {
      const news = device.isConnected ? texts.cameOnline : texts.wentOffline
      if (before || device.isConnected)
        this.#note(
          'news',
          news.replace('{name}', () => nameOf(device)),
        )
    }
    this.#setDevices(put(devices, device))
  }

  #setDevices(devices: readonly UserDevice[]): void {
    this.store.setState({ devices })
    const { chosenId } = this.store.getState()
    if (devices.some(({ id }) => id === chosenId)) return
    const next = devices.find(({ isConnected }) => isConnected) ?? devices[0]
    if (next) this.choose(next.id)
    else this.store.setState({ chosenId: null })
  }

  #putProfile(profile: UserDeviceProfile): void {
    this.store.setState(({ profiles }) => ({ profiles: put(profiles, profile) }))
  }

  #putWorkflow(deviceId: string, news: DeviceWorkflow): void {
    this.store.setState(({ workflows }) => ({
      workflows: { ...workflows, [deviceId]: { ...workflows[deviceId], ...news } },
    }))
  }

  #note(kind: Activity['kind'], text: string): void {
    const entry: Activity = { id: createUUID(), at: new Date(), kind, text }
    this.store.setState(({ activity }) => ({ activity: [entry, ...activity].slice(0, MAX_ACTIVITY) }))
  }
}

const put = <Item extends { id?: string }>(items: readonly Item[], item: Item): Item[] =>
  items.some(({ id }) => id === item.id)
    ? items.map((other) => (other.id === item.id ? item : other))
    : [...items, item]

const macroMessage = (event: Macro['events'][number]): PeerMessage => {
  const command = 'remote'
  return { type: 'macro', command, macro: { commands: [command], events: [event] } }
}

const brief = (what: string): string =>
  what.length > MAX_REPEATED ? `${firstCharacters(what, MAX_REPEATED)}…` : what

const reasonOf = (error: Error): string =>
  error instanceof HubAwayError ? texts.cloudAway : error.message || texts.error

import { createStore } from 'zustand/vanilla'
import { DeviceClient, deviceEndpoints } from '#shared/cloud'
import type { MacroEvent } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { practiceGameTexts, practiceGameType } from '../../../practice-game/index.ts'
import { Hub } from '../hub.ts'
import type { Session } from '../session.ts'
import { locale } from '../texts.ts'

/** The same browser is the same game, also after its account was without it for a while. */
const HARDWARE = 'practice-game'
const MAX_ARRIVALS = 50

export interface Arrival {
  readonly id: string
  readonly at: Date
  readonly command: string
  readonly steps: readonly MacroEvent[]
}

export interface GameState {
  /** Missing until the account was asked, and null while the game isn't in it. */
  readonly deviceId?: string | null
  readonly isConnected: boolean
  readonly arrivals: readonly Arrival[]
}

const hardwareId = (): string => {
  const id = localStorage.getItem(HARDWARE) ?? createUUID()
  localStorage.setItem(HARDWARE, id)
  return id
}

/** A device of the account that is no computer. It shows what it gets. */
export class Game {
  readonly store = createStore<GameState>(() => ({ isConnected: false, arrivals: [] }))
  readonly #session: Session
  readonly #devices: DeviceClient
  #token = ''

  constructor(session: Session) {
    this.#session = session
    this.#devices = new DeviceClient(session.rest)
  }

  /** Goes on as the device that this browser was. Whoever took it out of their account doesn't get it back unasked. */
  async resume(): Promise<void> {
    const isKnown = await this.#isInAccount(localStorage.getItem(`${HARDWARE}-device`))
    if (isKnown) await this.add()
    else this.store.setState({ deviceId: null })
  }

  /** Brings the game into the account, and connects it. */
  async add(): Promise<void> {
    const { data } = await this.#session.rest.call(deviceEndpoints.registerDevice, {
      hardwareId: hardwareId(),
      name: practiceGameTexts[locale].title,
      platform: 'generic',
      deviceTypeId: practiceGameType.id,
    })
    if (!data) return this.store.setState({ deviceId: null })
    localStorage.setItem(`${HARDWARE}-device`, data.device.id)
    this.#token = data.token.token
    this.store.setState({ deviceId: data.device.id })
    await this.#connect(data.device.id)
  }

  async #connect(deviceId: string): Promise<void> {
    const hub = new Hub(
      () => this.#token,
      (isConnected) => this.store.setState({ isConnected }),
      async () => {
        if (await this.#isInAccount(deviceId)) return
        hub.end()
        this.store.setState({ deviceId: null })
      },
    )
    hub.on('Command', (command) => this.#take(command))
    hub.on('CommandMacro', (command, { events }) => this.#take(command, events))
    hub.on('Type', (typedPhrase) => this.#take('', [{ eventType: 'Type', typedPhrase }]))
    hub.on('UserAppInterfaceCommand', ({ appInterfaceControlId, command, additionalCommandValue }) =>
      this.#take(command ?? '', [
        {
          eventType: 'DeviceTypeCustomAction',
          deviceTypeCustomActionId: appInterfaceControlId,
          additionalInputContent: additionalCommandValue,
        },
      ]),
    )
    await hub.start()
  }

  async #isInAccount(deviceId: string | null): Promise<boolean> {
    if (!deviceId) return false
    const { data } = await this.#devices.getDevices()
    // A cloud that is away has said nothing about it.
    return !data || data.some(({ id }) => id === deviceId)
  }

  #take(command: string, steps: readonly MacroEvent[] = []): void {
    const arrival = { id: createUUID(), at: new Date(), command, steps }
    this.store.setState(({ arrivals }) => ({ arrivals: [arrival, ...arrivals].slice(0, MAX_ARRIVALS) }))
  }
}

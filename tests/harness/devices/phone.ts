import type { HubConnection } from '@microsoft/signalr'
import type { Person } from '../../../platform/cloud/testing/index.ts'
import { connectedComputer } from '../signed-in.ts'

/** Another device of the same person, which steers this computer over the hub. */
export class Phone {
  readonly #hub: HubConnection
  readonly #computerId: string

  private constructor(hub: HubConnection, computerId: string) {
    this.#hub = hub
    this.#computerId = computerId
  }

  static async connect(person: Person): Promise<Phone> {
    const { id } = await connectedComputer(person)
    const hub = person.connection(person.accessToken)
    await hub.start()
    return new Phone(hub, id)
  }

  command(text: string): Promise<void> {
    return this.#hub.invoke('SendCommandToDevice', this.#computerId, text)
  }

  /** One of the built-in controls, by its id, with what somebody would say after it. */
  control(id: string, value = ''): Promise<void> {
    const control = { appInterfaceControlId: id, additionalCommandValue: value }
    return this.#hub.invoke('SendAppInterfaceCommandToDevice', this.#computerId, control)
  }

  /** Has a text typed into whatever takes it. */
  type(text: string): Promise<void> {
    return this.#hub.invoke('SendTextToDevice', this.#computerId, text)
  }

  switchOff(): Promise<void> {
    return this.#hub.stop()
  }
}

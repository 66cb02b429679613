import { createLogger } from '#main/node'
import type { LocalStores } from '#main/shell/stores'
import type { Organization, OrganizationMembership } from '#shared/cloud'
import type { UserDevice, UserDeviceProfile } from '#shared/devices'
import type { DevicesUpdate, ListPiece } from '#shared/ipc'

const logger = createLogger('[AccountRecords]:')

const put = <Item extends { readonly id?: string }>(items: readonly Item[], item: Item): readonly Item[] =>
  items.some(({ id }) => id === item.id)
    ? items.map((other) => (other.id === item.id ? item : other))
    : [...items, item]

const without = <Item extends { readonly id?: string }>(items: readonly Item[], gone: string) =>
  items.some(({ id }) => id === gone) ? items.filter(({ id }) => id !== gone) : items

/** A device carries its profile whole, and so does the list: whichever was changed last holds. */
const latest = (listed: UserDeviceProfile | undefined, carried: UserDeviceProfile): UserDeviceProfile =>
  listed && (listed.modifiedDate ?? '') >= (carried.modifiedDate ?? '') ? listed : carried

/**
 * What the main process knows of the account: as the main window loaded it, and as the hub says that it
 * changed since. Commands from other devices run against it while no window is involved.
 */
export class AccountRecords {
  readonly #stores: LocalStores
  /** The profile that the main window last reported; a public one may stand in no list. */
  #reported: UserDeviceProfile | null = null
  /** Profiles of a list that hasn't come whole yet. */
  #arriving: UserDeviceProfile[] = []

  constructor(stores: LocalStores) {
    this.#stores = stores
  }

  /** Nobody's records are taken while nobody is signed in: they would wait here for the next user. */
  get isOwned(): boolean {
    return this.#stores.userAuthDataService.data !== null
  }

  updateDevices({ devices, outputDeviceProfile }: DevicesUpdate): void {
    this.#reported = outputDeviceProfile
    this.#stores.userDeviceService.data = devices
    save(this.#stores.userDeviceService.saveData())
  }

  updateProfiles(
    profiles: readonly UserDeviceProfile[],
    { offset, isLast }: ListPiece = { offset: 0, isLast: true },
  ): void {
    if (offset === 0) this.#arriving = []
    // What belongs to a list that another one has taken over from.
    if (offset !== this.#arriving.length) return
    this.#arriving.push(...profiles)
    if (!isLast) return
    this.#stores.deviceProfileService.data = this.#arriving
    this.#arriving = []
    save(this.#stores.deviceProfileService.saveData())
  }

  /** Stores this computer's own device, or the token with which it connects to the hub. */
  updateVirtualDevice(change: { readonly device: UserDevice } | { readonly token: string }): Promise<void> {
    return save(this.#stores.virtualDeviceService.updateData((data) => ({ ...data, ...change })))
  }

  updateLocalDevice(device: UserDevice): Promise<void> {
    return save(this.#stores.userDeviceService.updateData((devices) => put(devices, device)))
  }

  async deleteLocalDevice(id: string): Promise<void> {
    if (this.isThisComputer(id)) await save(this.#stores.virtualDeviceService.forgetData())
    return save(this.#stores.userDeviceService.updateData((devices) => without(devices, id)))
  }

  updateLocalProfile(profile: UserDeviceProfile): Promise<void> {
    return save(this.#stores.deviceProfileService.updateData((profiles) => put(profiles, profile)))
  }

  deleteLocalProfile(id: string): Promise<void> {
    return save(this.#stores.deviceProfileService.updateData((profiles) => without(profiles, id)))
  }

  /** The organizations of the user, with what each allows; their rules hold without the cloud, too. */
  get memberships(): readonly OrganizationMembership[] {
    return this.#stores.membershipService.data
  }

  updateMemberships(memberships: readonly OrganizationMembership[]): void {
    this.#stores.membershipService.data = memberships
    save(this.#stores.membershipService.saveData())
  }

  updateLocalMemberships(changed: readonly OrganizationMembership[]): Promise<void> {
    return save(this.#stores.membershipService.updateData((memberships) => changed.reduce(put, memberships)))
  }

  deleteLocalMemberships(ended: readonly OrganizationMembership[]): Promise<void> {
    return save(
      this.#stores.membershipService.updateData((memberships) =>
        ended.reduce<typeof memberships>((left, { id }) => without(left, id), memberships),
      ),
    )
  }

  updateLocalOrganization(organization: Organization): Promise<void> {
    return save(
      this.#stores.membershipService.updateData((memberships) =>
        memberships.map((membership) =>
          membership.organizationId === organization.id ? { ...membership, organization } : membership,
        ),
      ),
    )
  }

  get devices(): readonly UserDevice[] {
    return this.#stores.userDeviceService.data
  }

  /** Whether the device was within reach until this news of it. */
  isGone({ id, isConnected }: UserDevice): boolean {
    return isConnected === false && this.devices.find((known) => known.id === id)?.isConnected !== false
  }

  get profileOfThisComputer(): UserDeviceProfile | null {
    const { device } = this.#stores.virtualDeviceService.data
    return device ? this.profileOf(device.id) : null
  }

  /** Finds the profile that a device runs: its own, else the public one that it was given. */
  profileOf(deviceId: string): UserDeviceProfile | null {
    const { deviceProfileService, virtualDeviceService } = this.#stores
    const own = virtualDeviceService.data.device
    const device = this.devices.find(({ id }) => id === deviceId) ?? (own?.id === deviceId ? own : undefined)
    const profileWith = (wanted: string) => deviceProfileService.data.find(({ id }) => id === wanted)
    if (device?.currentProfile) {
      const { currentProfile } = device
      return latest(currentProfile.id ? profileWith(currentProfile.id) : undefined, currentProfile)
    }
    if (!device?.defaultProfileId) return null
    const reported = this.#reported?.id === device.defaultProfileId ? this.#reported : null
    return profileWith(device.defaultProfileId) ?? reported
  }

  get isComputerKnown(): boolean {
    return this.#stores.virtualDeviceService.data.device !== null
  }

  isThisComputer(deviceId: string): boolean {
    return this.#stores.virtualDeviceService.data.device?.id === deviceId
  }

  /** Forgets the account, in memory at once and on disk as soon as may be. */
  async forget(): Promise<void> {
    this.#reported = null
    this.#arriving = []
    await Promise.all(Object.values(this.#stores).map((store) => store.forgetData()))
  }
}

const save = async (saving: Promise<unknown>): Promise<void> => {
  await saving.catch((error: unknown) => logger.error('A document of the account could not be saved', error))
}

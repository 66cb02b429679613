import { isEqual } from 'es-toolkit'
import type {
  EnableRequest,
  ExtensionRegistration,
  McpOAuthCredentials,
  SkillPackage,
  SkillPackageDownload,
} from '#shared/cloud'
import { createUUID } from '#shared/lib'
import type { Accounts } from '../accounts/index.ts'
import type { Organizations } from '../organizations/index.ts'
import { problemOf, tidied } from './details.ts'
import { type ListQuery, selected } from './lists.ts'
import type { SkillPackages } from './packages.ts'
import type { Details, State, StoredEntry, Use } from './records.ts'
import { refuse } from './refusals.ts'
import { type Kind, mayShare, mayUsePublic } from './rights.ts'
import type { Shelf } from './shelf.ts'
import { isPublisher, type Role, roleFor, shown, stateFor, type Viewer } from './shown.ts'

interface RegistryParts {
  readonly accounts: Accounts
  readonly organizations: Organizations
  readonly packages: SkillPackages
  readonly clock: () => number
}

/** The skills, or the connectors, that people publish for others. Everybody sees and does only what they may. */
export class Registry {
  readonly #shelf: Shelf
  readonly #parts: RegistryParts

  constructor(shelf: Shelf, parts: RegistryParts) {
    this.#shelf = shelf
    this.#parts = parts
  }

  get kind(): Kind {
    return this.#shelf.kind
  }

  official(accountId: string, query: ListQuery): ExtensionRegistration[] {
    return this.#list(accountId, 'anybody', ({ isOfficial }) => isOfficial, query)
  }

  featured(accountId: string, query: ListQuery): ExtensionRegistration[] {
    return this.#list(accountId, 'anybody', ({ isFeatured }) => isFeatured, query)
  }

  /** The marketplace. */
  public(accountId: string, query: ListQuery): ExtensionRegistration[] {
    return this.#list(accountId, 'anybody', () => true, query)
  }

  ofOrganization(accountId: string, organizationId: string, query: ListQuery): ExtensionRegistration[] {
    const viewer = this.#viewer(accountId)
    if (!viewer.memberships.some((membership) => membership.organizationId === organizationId))
      throw refuse(viewer.account, 'gone')
    return this.#list(accountId, 'member', (entry) => entry.organizationId === organizationId, query)
  }

  /** What somebody made themselves, published or not. */
  mine(accountId: string): ExtensionRegistration[] {
    return this.#list(accountId, 'publisher', (entry) => entry.accountId === accountId, {})
  }

  get(accountId: string, id: string): ExtensionRegistration {
    const viewer = this.#viewer(accountId)
    const { entry, role } = this.#visible(viewer, id)
    return this.#shown(viewer, entry, role)
  }

  /** Nobody else sees the new entry before it is published. */
  async create(accountId: string, details: Details, organizationId?: string): Promise<ExtensionRegistration> {
    const viewer = this.#viewer(accountId)
    const draft = this.#stateOf(viewer, details)
    if (organizationId) this.#mustShare(viewer, organizationId)
    const entry: StoredEntry = {
      id: createUUID(),
      accountId,
      isOfficial: false,
      isFeatured: false,
      createdDate: draft.modifiedDate,
      draft,
      publicationStatus: 'NotSubmitted',
    }
    await this.#shelf.entries.change((entries) => entries.set(entry.id, entry))
    return this.#shown(viewer, entry, 'publisher')
  }

  /** A connector that differs from before gets the next version. */
  update(accountId: string, id: string, details: Details): Promise<ExtensionRegistration> {
    const viewer = this.#viewer(accountId)
    return this.#change(viewer, id, (entry) => {
      const draft = this.#stateOf(viewer, details, entry.draft)
      return { ...entry, draft }
    })
  }

  /** The next version of a skill. Sending the same files once more, as after a lost answer, changes nothing. */
  async uploadPackage(accountId: string, id: string, archive: Buffer): Promise<SkillPackage> {
    const viewer = this.#viewer(accountId)
    // Nothing is stored for people who may not change it.
    this.#mustChange(viewer, this.#shelf.entries.get(id))
    const kept = await this.#parts.packages.keep(archive)
    if (typeof kept === 'string') throw refuse(viewer.account, kept)
    const { name, ...files } = kept
    let version = 0
    await this.#change(viewer, id, (entry) => {
      const isSame = entry.draft.package?.checksum === files.checksum
      version = isSame ? entry.draft.version : entry.draft.version + 1
      return { ...entry, draft: { ...entry.draft, name, version, package: files, modifiedDate: this.#now } }
    })
    return { ...files, version }
  }

  publish(accountId: string, id: string, organizationId: string): Promise<ExtensionRegistration> {
    const viewer = this.#viewer(accountId)
    this.#mustShare(viewer, organizationId)
    return this.#change(viewer, id, (entry) => {
      this.#mustBeWhole(viewer, entry)
      return { ...entry, organizationId, shared: { ...entry.draft, publishedDate: this.#now } }
    })
  }

  submit(accountId: string, id: string, submissionNotes?: string): Promise<ExtensionRegistration> {
    const viewer = this.#viewer(accountId)
    if (!mayUsePublic(this.kind, viewer.memberships)) throw refuse(viewer.account, 'publicForbidden')
    return this.#change(viewer, id, (entry) => {
      this.#mustBeWhole(viewer, entry)
      return { ...entry, publicationStatus: 'PendingReview', submissionNotes }
    })
  }

  async withdraw(accountId: string, id: string): Promise<ExtensionRegistration> {
    const viewer = this.#viewer(accountId)
    const withdrawn = await this.#shelf.entries.change((entries) => {
      const entry = this.#own(viewer, entries.get(id))
      const changed: StoredEntry =
        entry.publicationStatus === 'PendingReview'
          ? { ...entry, publicationStatus: entry.public ? 'Published' : 'NotSubmitted' }
          : { ...entry, shared: null, public: null, organizationId: null, publicationStatus: 'NotSubmitted' }
      entries.set(id, changed)
      return changed
    })
    return this.#shown(viewer, withdrawn, 'publisher')
  }

  async enable(
    accountId: string,
    id: string,
    { isEnabled, userDeviceId = '' }: EnableRequest,
  ): Promise<void> {
    if (isEnabled) this.#installable(accountId, id)
    await this.#use(accountId, id, (use) => {
      const others = use.enabledOn.filter((device) => device !== userDeviceId)
      return isEnabled
        ? { ...use, isInstalled: true, enabledOn: [...others, userDeviceId] }
        : { ...use, enabledOn: others }
    })
  }

  enabled(accountId: string, userDeviceId?: string): ExtensionRegistration[] {
    const viewer = this.#viewer(accountId)
    const uses = this.#shelf.uses.filter((use) => use.accountId === accountId)
    return uses.flatMap(({ entryId, enabledOn }) => {
      const entry = this.#shelf.entries.get(entryId)
      const role = entry && roleFor(viewer, entry)
      const isOn = userDeviceId
        ? enabledOn.some((device) => device === userDeviceId || device === '')
        : enabledOn.length > 0
      return entry && role && isOn ? this.#shown(viewer, entry, role) : []
    })
  }

  /** Each person has one rating, which a later one replaces. */
  async rate(accountId: string, id: string, rating: number): Promise<void> {
    this.#installable(accountId, id)
    await this.#use(accountId, id, (use) => ({ ...use, rating }))
  }

  async download(accountId: string, id: string): Promise<SkillPackageDownload> {
    const { state, viewer } = this.#installable(accountId, id)
    if (!state.package) throw refuse(viewer.account, 'noPackage')
    const { checksum, size } = state.package
    await this.#use(accountId, id, (use) => ({ ...use, isInstalled: true }))
    return { url: this.#parts.packages.addressOf(checksum), checksum, size, version: state.version }
  }

  async oauthCredentials(accountId: string, id: string): Promise<McpOAuthCredentials> {
    const { state } = this.#installable(accountId, id)
    await this.#use(accountId, id, (use) => ({ ...use, isInstalled: true }))
    // No publisher can leave a secret here, so there is only the client's name.
    const { oauthClientId } = JSON.parse(state.authConfigJson || '{}')
    return typeof oauthClientId === 'string' && oauthClientId ? { clientId: oauthClientId } : {}
  }

  async forget(accountId: string): Promise<void> {
    await this.#shelf.entries.change((entries) => {
      for (const [id, entry] of entries) if (entry.accountId === accountId) entries.delete(id)
    })
    await this.#shelf.uses.change((uses) => {
      for (const [id, use] of uses) if (use.accountId === accountId) uses.delete(id)
    })
  }

  get #now(): string {
    return new Date(this.#parts.clock()).toISOString()
  }

  #viewer(accountId: string): Viewer {
    const account = this.#parts.accounts.get(accountId)
    if (!account) throw refuse(account, 'gone')
    return { account, memberships: this.#parts.organizations.membershipsOf(accountId) }
  }

  #shown(viewer: Viewer, entry: StoredEntry, role: Role): ExtensionRegistration {
    const uses = this.#shelf.uses.filter((use) => use.entryId === entry.id)
    const answer = shown(entry, role, { kind: this.kind, viewer, uses })
    if (!answer) throw refuse(viewer.account, 'gone')
    return answer
  }

  #list(
    accountId: string,
    role: Role,
    isWanted: (entry: StoredEntry) => boolean,
    query: ListQuery,
  ): ExtensionRegistration[] {
    const viewer = this.#viewer(accountId)
    const entries = this.#shelf.entries.filter((entry) => isWanted(entry) && Boolean(stateFor(role, entry)))
    return selected(
      entries.map((entry) => this.#shown(viewer, entry, role)),
      query,
    )
  }

  #visible(viewer: Viewer, id: string): { readonly entry: StoredEntry; readonly role: Role } {
    const entry = this.#shelf.entries.get(id)
    const role = entry && roleFor(viewer, entry)
    if (!role) throw refuse(viewer.account, 'gone')
    return { entry, role }
  }

  /** What somebody gets who may install it. */
  #installable(accountId: string, id: string): { readonly state: State; readonly viewer: Viewer } {
    const viewer = this.#viewer(accountId)
    const { entry, role } = this.#visible(viewer, id)
    if (role === 'anybody' && !mayUsePublic(this.kind, viewer.memberships))
      throw refuse(viewer.account, 'publicForbidden')
    const state = stateFor(role, entry)
    if (!state) throw refuse(viewer.account, 'gone')
    return { state, viewer }
  }

  #stateOf(viewer: Viewer, details: Details, before?: State): State {
    const problem = problemOf(details)
    if (problem) throw refuse(viewer.account, problem)
    const changed = tidied(details)
    if (!details.transportType)
      return { ...changed, version: before?.version ?? 0, package: before?.package, modifiedDate: this.#now }
    const { version = 0, modifiedDate = '', package: _, ...old } = before ?? {}
    return isEqual(withoutGaps(old), withoutGaps(changed))
      ? { ...changed, version, modifiedDate }
      : { ...changed, version: version + 1, modifiedDate: this.#now }
  }

  #mustShare({ account, memberships }: Viewer, organizationId: string): void {
    const membership = memberships.find((one) => one.organizationId === organizationId)
    if (!mayShare(this.kind, membership)) throw refuse(account, 'noShareRight')
  }

  #mustBeWhole({ account }: Viewer, { draft }: StoredEntry): void {
    if (draft.version === 0) throw refuse(account, 'noPackage')
  }

  #own(viewer: Viewer, entry: StoredEntry | undefined): StoredEntry {
    if (!entry || !isPublisher(viewer, entry)) throw refuse(viewer.account, 'gone')
    return entry
  }

  /** While somebody reviews an entry it stays what they see. */
  #mustChange(viewer: Viewer, entry: StoredEntry | undefined): StoredEntry {
    const own = this.#own(viewer, entry)
    if (own.publicationStatus === 'PendingReview') throw refuse(viewer.account, 'inReview')
    return own
  }

  async #change(
    viewer: Viewer,
    id: string,
    edit: (entry: StoredEntry) => StoredEntry,
  ): Promise<ExtensionRegistration> {
    const changed = await this.#shelf.entries.change((entries) => {
      const entry = edit(this.#mustChange(viewer, entries.get(id)))
      entries.set(id, entry)
      return entry
    })
    return this.#shown(viewer, changed, 'publisher')
  }

  async #use(accountId: string, entryId: string, edit: (use: Use) => Use): Promise<void> {
    const id = `${entryId} ${accountId}`
    const before = this.#shelf.uses.get(id) ?? { id, entryId, accountId, isInstalled: false, enabledOn: [] }
    if (isEqual(edit(before), before)) return
    await this.#shelf.uses.change((uses) => uses.set(id, edit(uses.get(id) ?? before)))
  }
}

/** A field that is empty says the same as one that is missing. */
const withoutGaps = (record: object) => JSON.parse(JSON.stringify(record, (_, value) => value ?? undefined))

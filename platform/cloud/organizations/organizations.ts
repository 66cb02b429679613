import { randomBytes } from 'node:crypto'
import {
  type ExtensionRight,
  extractRoleProperties,
  hasRight,
  INVITATION_PATH,
  type InvitingOrganization,
  type MemberRight,
  type MemberRole,
  maySeeMembers,
  memberRights,
  type Organization,
  type OrganizationInvite,
  type OrganizationInviteRequest,
  type OrganizationListQuery,
  type OrganizationMember,
  type OrganizationMembership,
  roleWithAll,
} from '#shared/cloud'
import { createUUID } from '#shared/lib'
import { type Account, type Accounts, isEmail, localesOf, normalizedEmail } from '../accounts/index.ts'
import { Refusal } from '../http/index.ts'
import type { Mailbox } from '../mailbox/index.ts'
import { fill, textsOf } from '../sign-in-pages/index.ts'
import type { Collection, Store } from '../store/index.ts'
import {
  inviteSchema,
  memberSchema,
  type OrganizationRules,
  organizationSchema,
  type StoredInvite,
  type StoredMember,
} from './records.ts'

const MAX_MEMBERS = 500
const INVITATION_DAYS = 7
const DAY_MS = 24 * 60 * 60_000

interface OrganizationsParts {
  readonly accounts: Accounts
  readonly mailbox: Mailbox
  readonly clock: () => number
  /** Where this cloud is reached. */
  readonly origin: () => string
}

/** The organizations of this cloud. What somebody asks for happens only as far as their role allows it. */
export class Organizations {
  readonly #organizations: Collection<Organization>
  readonly #members: Collection<StoredMember>
  readonly #invites: Collection<StoredInvite>
  readonly #parts: OrganizationsParts

  private constructor(
    organizations: Collection<Organization>,
    members: Collection<StoredMember>,
    invites: Collection<StoredInvite>,
    parts: OrganizationsParts,
  ) {
    this.#organizations = organizations
    this.#members = members
    this.#invites = invites
    this.#parts = parts
  }

  static async open(store: Store, parts: OrganizationsParts): Promise<Organizations> {
    return new Organizations(
      await store.collection('organizations', organizationSchema),
      await store.collection('organization-members', memberSchema),
      await store.collection('organization-invites', inviteSchema),
      parts,
    )
  }

  async create(name: string, owner: Account): Promise<OrganizationMembership> {
    const organization = { id: createUUID(), name, maxMembers: MAX_MEMBERS }
    await this.#organizations.change((organizations) => organizations.set(organization.id, organization))
    return found(this.#membership(await this.#join(organization.id, owner.id, roleWithAll(true))))
  }

  membershipsOf(accountId: string): OrganizationMembership[] {
    return this.#members
      .filter((member) => member.accountId === accountId)
      .flatMap((member) => this.#membership(member) ?? [])
  }

  /** Everybody whom news of the organization concern; with rights, only those who have one of them. */
  accountsIn(organizationId: string, rights: readonly MemberRight[] = []): string[] {
    return this.#membersOf(organizationId)
      .filter((member) => rights.length === 0 || rights.some((right) => hasRight(member, right)))
      .map(({ accountId }) => accountId)
  }

  async update(accountId: string, organizationId: string, changed: Organization): Promise<Organization> {
    this.#memberWith('isAdmin', accountId, organizationId)
    const { name, description, customResourcesMarkdown } = changed
    return this.#organizations.change((organizations) => {
      const organization = found(organizations.get(organizationId))
      // Everything else is set by Norvanta.
      const updated = { ...organization, name, description, customResourcesMarkdown }
      organizations.set(organizationId, updated)
      return updated
    })
  }

  /** For the page on which rules are set. */
  get all(): readonly Organization[] {
    return this.#organizations.filter(() => true)
  }

  /** Everybody who belongs to an organization, for the same page. */
  everybodyIn(organizationId: string): readonly OrganizationMember[] {
    return this.#membersOf(organizationId).flatMap((member) => this.#shown(member) ?? [])
  }

  /** Sets what members may do, also each of them by their membership's id. Admins may do everything. */
  async setRules(
    organizationId: string,
    rules: OrganizationRules,
    rightsOf: (memberId: string) => Partial<Record<ExtensionRight, boolean>>,
  ): Promise<void> {
    await this.#organizations.change((organizations) => {
      const organization = found(organizations.get(organizationId))
      organizations.set(organizationId, { ...organization, ...rules })
    })
    await this.#members.change((members) => {
      for (const [id, member] of members)
        if (member.organizationId === organizationId && !member.isAdmin)
          members.set(id, { ...member, ...rightsOf(id) })
    })
  }

  members(
    accountId: string,
    organizationId: string,
    query: Partial<OrganizationListQuery>,
  ): OrganizationMember[] {
    if (!maySeeMembers(this.#memberOf(accountId, organizationId))) throw notAllowed()
    const members = this.#membersOf(organizationId).flatMap((member) => this.#shown(member) ?? [])
    return partOf(
      members.sort((one, other) => one.user.email.localeCompare(other.user.email)),
      ({ user }) => [user.email, user.firstName ?? ''],
      query,
    )
  }

  /** Returns whose role it was, too. */
  async changeRole(
    accountId: string,
    organizationId: string,
    memberId: string,
    role: MemberRole,
  ): Promise<{ readonly accountId: string; readonly member: OrganizationMember }> {
    const editor = this.#memberWith('canChangeMemberPermissions', accountId, organizationId)
    return this.#members.change((members) => {
      const member = inOrganization(members.get(memberId), organizationId)
      const changes = memberRights.filter((right) => member[right] !== role[right])
      if (!editor.isAdmin && member.isAdmin && changes.length > 0) throw notAllowed()
      if (changes.some((right) => !hasRight(editor, right))) throw notAllowed()
      const changed = { ...member, ...role }
      members.set(memberId, changed)
      keepAnAdmin(members, organizationId)
      return { accountId: member.accountId, member: found(this.#shown(changed)) }
    })
  }

  /** Returns the membership that has ended, and whose it was. Everybody may end their own. */
  async removeMember(
    accountId: string,
    organizationId: string,
    memberId: string,
  ): Promise<{ readonly accountId: string; readonly membership: OrganizationMembership | null }> {
    const editor = this.#memberOf(accountId, organizationId)
    const removed = await this.#members.change((members) => {
      const member = inOrganization(members.get(memberId), organizationId)
      const mayRemove = hasRight(editor, 'canRemoveMembers') && (editor.isAdmin || !member.isAdmin)
      if (member.id !== editor.id && !mayRemove) throw notAllowed()
      members.delete(memberId)
      keepAnAdmin(members, organizationId)
      return { accountId: member.accountId, membership: this.#membership(member) }
    })
    if (this.#membersOf(organizationId).length === 0) await this.#end(organizationId)
    return removed
  }

  invites(
    accountId: string,
    organizationId: string,
    query: Partial<OrganizationListQuery>,
  ): OrganizationInvite[] {
    this.#memberWith('canInviteMembers', accountId, organizationId)
    return partOf(this.#openInvites(organizationId).reverse().map(withoutCode), ({ email }) => [email], query)
  }

  async invite(
    accountId: string,
    organizationId: string,
    request: OrganizationInviteRequest,
  ): Promise<OrganizationInvite> {
    const inviter = this.#memberWith('canInviteMembers', accountId, organizationId)
    const organization = found(this.#organizations.get(organizationId))
    const email = normalizedEmail(request.email)
    const role = extractRoleProperties(request)
    if (memberRights.some((right) => role[right] && !hasRight(inviter, right))) throw notAllowed()
    if (organization.isScimEnabled) throw new Refusal('Members come from the identity provider.')
    if (!isEmail(email)) throw new Refusal('This is no e-mail address.')
    const members = this.#membersOf(organizationId)
    if (members.some((member) => this.#parts.accounts.get(member.accountId)?.email === email))
      throw new Refusal('This person is a member already.')
    if (members.length + this.#openInvites(organizationId).length >= organization.maxMembers)
      throw new Refusal('The organization is full.')

    const now = this.#parts.clock()
    const invite: StoredInvite = {
      ...role,
      id: createUUID(),
      organizationId,
      senderId: accountId,
      email,
      expirationDate: new Date(now + INVITATION_DAYS * DAY_MS).toISOString(),
      code: randomBytes(32).toString('base64url'),
    }
    await this.#invites.change((invites) => {
      for (const [id, other] of invites) {
        if (other.organizationId !== organizationId || other.email !== email) continue
        if (Date.parse(other.expirationDate) > now) throw new Refusal('This person is invited already.')
        invites.delete(id)
      }
      invites.set(invite.id, invite)
    })
    if (!organization.disableNorvantaEmails) await this.#write(accountId, organization, invite)
    return withoutCode(invite)
  }

  async withdraw(accountId: string, organizationId: string, inviteId: string): Promise<void> {
    this.#memberWith('canInviteMembers', accountId, organizationId)
    await this.#invites.change((invites) => {
      inOrganization(invites.get(inviteId), organizationId)
      invites.delete(inviteId)
    })
  }

  /** Whose invitation it is, for somebody who has yet to decide. */
  inviting(accountId: string, code: string): InvitingOrganization {
    const { organizationId, senderId = '' } = this.#inviteOf(accountId, code)
    const { id, name } = found(this.#organizations.get(organizationId))
    const sender = this.#parts.accounts.get(senderId)
    return { id, name, ...(sender && { senderEmail: sender.email }) }
  }

  /** Takes somebody in whose address was invited. */
  async accept(accountId: string, code: string): Promise<OrganizationMembership> {
    const invite = this.#inviteOf(accountId, code)
    const member = await this.#join(invite.organizationId, accountId, extractRoleProperties(invite))
    await this.#invites.change((invites) => invites.delete(invite.id))
    return found(this.#membership(member))
  }

  async forget(accountId: string): Promise<void> {
    await this.#members.change((members) => {
      for (const [id, member] of members) if (member.accountId === accountId) members.delete(id)
    })
  }

  /** A code that isn't theirs stays good for its owner. */
  #inviteOf(accountId: string, code: string): StoredInvite {
    const account = this.#parts.accounts.get(accountId)
    if (!account) throw new Refusal('This account is gone.', 403)
    const { gone, expired, foreign } = textsOf[localesOf(account).defaultLocale].invitation
    const invite = this.#invites.find((other) => other.code === code)
    if (!invite) throw new Refusal(gone)
    if (invite.email !== account.email) throw new Refusal(foreign)
    if (Date.parse(invite.expirationDate) <= this.#parts.clock()) throw new Refusal(expired)
    return invite
  }

  /** The last one has left: whoever followed an invitation now would be in it alone, without a right. */
  async #end(organizationId: string): Promise<void> {
    await this.#invites.change((invites) => {
      for (const [id, invite] of invites) if (invite.organizationId === organizationId) invites.delete(id)
    })
    await this.#organizations.change((organizations) => organizations.delete(organizationId))
  }

  #join(organizationId: string, accountId: string, role: MemberRole): Promise<StoredMember> {
    return this.#members.change((members) => {
      const before = [...members.values()].find(
        (other) => other.organizationId === organizationId && other.accountId === accountId,
      )
      const member = before ?? { ...role, id: createUUID(), organizationId, accountId }
      members.set(member.id, member)
      return member
    })
  }

  async #write(accountId: string, organization: Organization, invite: StoredInvite): Promise<void> {
    const { accounts, mailbox, origin } = this.#parts
    const inviter = found(accounts.get(accountId))
    const texts = textsOf[localesOf(inviter).defaultLocale].invitation
    const subject = fill(texts.subject, 'name', inviter.firstName || inviter.email)
    const text = fill(fill(texts.text, 'email', invite.email), 'count', INVITATION_DAYS)
    await mailbox.send({
      to: invite.email,
      subject: fill(subject, 'organization', organization.name),
      text: fill(text, 'organization', organization.name),
      action: texts.action,
      link: `${origin()}${INVITATION_PATH}?code=${invite.code}`,
    })
  }

  #membersOf(organizationId: string): StoredMember[] {
    return this.#members.filter((member) => member.organizationId === organizationId)
  }

  #openInvites(organizationId: string): StoredInvite[] {
    const now = this.#parts.clock()
    return this.#invites.filter(
      (invite) => invite.organizationId === organizationId && Date.parse(invite.expirationDate) > now,
    )
  }

  /** Whoever doesn't belong to an organization can't tell it from one that doesn't exist. */
  #memberOf(accountId: string, organizationId: string): StoredMember {
    return found(this.#membersOf(organizationId).find((member) => member.accountId === accountId))
  }

  #memberWith(right: MemberRight, accountId: string, organizationId: string): StoredMember {
    const member = this.#memberOf(accountId, organizationId)
    if (!hasRight(member, right)) throw notAllowed()
    return member
  }

  #shown(member: StoredMember): OrganizationMember | null {
    const account = this.#parts.accounts.get(member.accountId)
    if (!account) return null
    const { accountId: _, ...shown } = member
    return { ...shown, user: { email: account.email, firstName: account.firstName } }
  }

  #membership(member: StoredMember): OrganizationMembership | null {
    const shown = this.#shown(member)
    const organization = this.#organizations.get(member.organizationId)
    return shown && organization ? { ...shown, organization } : null
  }
}

const notAllowed = () => new Refusal('Your role in this organization does not allow that.')

const found = <Item>(item: Item | null | undefined): Item => {
  if (!item) throw new Refusal('There is no such thing in your organizations.', 404)
  return item
}

const inOrganization = <Item extends { organizationId: string }>(
  item: Item | undefined,
  organizationId: string,
): Item => found(item?.organizationId === organizationId ? item : null)

/** Without one those who are left could never change anything again. */
const keepAnAdmin = (members: ReadonlyMap<string, StoredMember>, organizationId: string): void => {
  const left = [...members.values()].filter((member) => member.organizationId === organizationId)
  if (left.length > 0 && !left.some(({ isAdmin }) => isAdmin))
    throw new Refusal('An organization needs an admin.')
}

const withoutCode = ({ code: _, senderId: __, ...invite }: StoredInvite): OrganizationInvite => invite

const partOf = <Item>(
  items: readonly Item[],
  textsOfItem: (item: Item) => readonly string[],
  { searchText = '', skip = 0, take = 51 }: Partial<OrganizationListQuery>,
): Item[] => {
  const search = searchText.trim().toLowerCase()
  return items
    .filter((item) => textsOfItem(item).some((text) => text.toLowerCase().includes(search)))
    .slice(skip, skip + take)
}

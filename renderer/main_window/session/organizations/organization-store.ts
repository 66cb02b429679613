import { isEqual, pickBy } from 'es-toolkit'
import { create } from 'zustand'
import type {
  ApiResult,
  InvitingOrganization,
  MemberRole,
  Organization,
  OrganizationInvite,
  OrganizationInviteRequest,
  OrganizationListQuery,
  OrganizationMember,
  OrganizationMembership,
} from '#shared/cloud'
import { ORGANIZATION_MEMBERSHIPS } from '#shared/session'
import { cloud } from '../cloud.ts'
import { ListNews } from '../list-news.ts'
import { onTopOfNewest } from '../on-top-of-newest.ts'
import { readCopy, readListCopy, writeCopy } from '../stored-copies.ts'

/** The part of an organization's list that was asked for last. */
type Lists<Entry> = Readonly<Record<string, readonly Entry[]>>

interface OrganizationValues {
  /** The organizations of the signed-in person, with what they may do there. */
  memberships: readonly OrganizationMembership[]
  /** They were loaded, from the cloud or from this computer. */
  isInitialized: boolean
  /** By the organization's id. */
  invites: Lists<OrganizationInvite>
  organizationMembers: Lists<OrganizationMember>
  loadingData: { readonly invites: boolean; readonly organizationMembers: boolean }
}

export interface OrganizationState extends OrganizationValues {
  initializeFromRemote(): Promise<ApiResult>
  initializeFromStorage(): void
  loadInvites(organizationId: string, query?: OrganizationListQuery): Promise<ApiResult<OrganizationInvite[]>>
  loadOrganizationMembers(
    organizationId: string,
    query?: OrganizationListQuery,
  ): Promise<ApiResult<OrganizationMember[]>>
  /** Whether exactly this address is invited or a member; the lists that are shown stay as they are. */
  findAddress(organizationId: string, email: string): Promise<'invited' | 'member' | null>

  updateOrganization(organizationId: string, organization: Organization): Promise<ApiResult<Organization>>
  updateMemberRole(
    organizationId: string,
    memberId: string,
    role: MemberRole,
  ): Promise<ApiResult<OrganizationMember>>
  removeMember(organizationId: string, memberId: string): Promise<ApiResult>
  createOrganizationInvite(
    organizationId: string,
    invite: OrganizationInviteRequest,
  ): Promise<ApiResult<OrganizationInvite>>
  deleteOrganizationInvite(organizationId: string, inviteId: string): Promise<ApiResult>
  /** Who invites the person with this code; nothing changes by asking. */
  getInvitingOrganization(code: string): Promise<ApiResult<InvitingOrganization>>
  acceptOrganizationInvite(code: string): Promise<ApiResult<OrganizationMembership>>

  takeMemberships(changed: readonly OrganizationMembership[]): void
  dropMemberships(ended: readonly OrganizationMembership[]): void
  takeOrganization(organization: Organization): void
  clearOrganizations(): void
}

const nothing: OrganizationValues = {
  memberships: [],
  isInitialized: false,
  invites: {},
  organizationMembers: {},
  loadingData: { invites: false, organizationMembers: false },
}

type Change<Entry> = (entries: readonly Entry[]) => readonly Entry[]

const withList = <Entry>(lists: Lists<Entry>, id: string, change: Change<Entry>): Lists<Entry> => ({
  ...lists,
  [id]: change(lists[id] ?? []),
})

const hasId = (id: string) => (entry: { id: string }) => entry.id === id

/** The organizations of the signed-in person, and what was loaded of them. */
export const useOrganizationStore = create<OrganizationState>()((set, get) => {
  const news = new ListNews()
  const keep = (memberships: readonly OrganizationMembership[]) => {
    writeCopy(ORGANIZATION_MEMBERSHIPS, memberships)
    set({ memberships, isInitialized: true })
  }
  /** News that come before the list are not all that there is. */
  const takeNews = (memberships: readonly OrganizationMembership[]) =>
    get().isInitialized ? keep(memberships) : set({ memberships })
  const changeInvites = (id: string, change: Change<OrganizationInvite>) =>
    set(({ invites }) => ({ invites: withList(invites, id, change) }))
  const changeMembers = (id: string, change: Change<OrganizationMember>) =>
    set(({ organizationMembers }) => ({ organizationMembers: withList(organizationMembers, id, change) }))

  const whileLoading = async <Result>(
    kind: keyof OrganizationValues['loadingData'],
    load: Promise<Result>,
  ) => {
    const mark = (isLoading: boolean) =>
      set(({ loadingData }) => ({ loadingData: { ...loadingData, [kind]: isLoading } }))
    mark(true)
    return load.finally(() => mark(false))
  }

  return {
    ...nothing,

    initializeFromRemote: () =>
      news.during(async (takeAgain) => {
        const result = await cloud().organizations.getMemberships()
        if (result.resultType === 'Ok' && result.data) {
          keep(result.data)
          takeAgain()
        }
        return result
      }),
    initializeFromStorage() {
      // Without a copy nobody knows whether the person belongs to an organization.
      if (readCopy(ORGANIZATION_MEMBERSHIPS) !== null)
        set({ memberships: readListCopy(ORGANIZATION_MEMBERSHIPS), isInitialized: true })
    },

    async loadInvites(organizationId, query) {
      const load = cloud().organizations.getInvites(organizationId, query)
      const result = await whileLoading('invites', load)
      const { data } = result
      if (result.resultType === 'Ok' && data) changeInvites(organizationId, () => data)
      return result
    },
    async loadOrganizationMembers(organizationId, query) {
      const load = cloud().organizations.getMembers(organizationId, query)
      const result = await whileLoading('organizationMembers', load)
      const { data } = result
      if (result.resultType === 'Ok' && data) changeMembers(organizationId, () => data)
      return result
    },
    async findAddress(organizationId, email) {
      const query = { searchText: email }
      const [invites, members] = await Promise.all([
        cloud().organizations.getInvites(organizationId, query),
        cloud().organizations.getMembers(organizationId, query),
      ])
      const isOpen = ({ expirationDate }: OrganizationInvite) => Date.parse(expirationDate) > Date.now()
      if (invites.data?.some((invite) => invite.email === email && isOpen(invite))) return 'invited'
      return members.data?.some(({ user }) => user.email === email) ? 'member' : null
    },

    async updateOrganization(organizationId, organization) {
      const organizationAmong = (memberships: readonly OrganizationMembership[]) =>
        memberships.find((one) => one.organizationId === organizationId)?.organization
      const known = organizationAmong(get().memberships) ?? organization
      const changes = pickBy(organization, (value, field) => !isEqual(value, known[field]))
      const result = await onTopOfNewest(cloud().organizations.getMemberships(), (newest) =>
        cloud().organizations.updateOrganization(organizationId, {
          ...(organizationAmong(newest) ?? known),
          ...changes,
        }),
      )
      if (result.resultType === 'Ok' && result.data) get().takeOrganization(result.data)
      return result
    },
    async updateMemberRole(organizationId, memberId, role) {
      const result = await cloud().organizations.updateMemberRole(organizationId, memberId, role)
      const { data } = result
      if (result.resultType !== 'Ok' || !data) return result
      changeMembers(organizationId, (members) => members.map((one) => (one.id === memberId ? data : one)))
      const own = get().memberships.find(hasId(memberId))
      if (own) get().takeMemberships([{ ...own, ...data }])
      return result
    },
    async removeMember(organizationId, memberId) {
      const result = await cloud().organizations.removeMember(organizationId, memberId)
      if (result.resultType !== 'Ok') return result
      changeMembers(organizationId, (members) => members.filter(({ id }) => id !== memberId))
      get().dropMemberships(get().memberships.filter(hasId(memberId)))
      return result
    },
    async createOrganizationInvite(organizationId, invite) {
      const result = await cloud().organizations.createInvite(organizationId, invite)
      const { data } = result
      if (result.resultType === 'Ok' && data) changeInvites(organizationId, (invites) => [data, ...invites])
      return result
    },
    async deleteOrganizationInvite(organizationId, inviteId) {
      const result = await cloud().organizations.deleteInvite(organizationId, inviteId)
      // One that is gone already has been accepted, or somebody else has withdrawn it.
      if (result.resultType === 'Ok' || result.resultType === 'NotFound')
        changeInvites(organizationId, (invites) => invites.filter(({ id }) => id !== inviteId))
      return result
    },
    getInvitingOrganization: (code) => cloud().organizations.getInvitingOrganization(code),
    async acceptOrganizationInvite(code) {
      const result = await cloud().organizations.acceptInvite(code)
      if (result.resultType === 'Ok' && result.data) get().takeMemberships([result.data])
      return result
    },

    takeMemberships: (changed) =>
      news.take(() => {
        const { memberships } = get()
        const held = memberships.map((one) => changed.find(hasId(one.id)) ?? one)
        takeNews([...held, ...changed.filter(({ id }) => !memberships.some(hasId(id)))])
      }),
    dropMemberships: (ended) =>
      news.take(() => takeNews(get().memberships.filter(({ id }) => !ended.some(hasId(id))))),
    takeOrganization: (organization) =>
      news.take(() =>
        takeNews(
          get().memberships.map((one) =>
            one.organizationId === organization.id ? { ...one, organization } : one,
          ),
        ),
      ),
    clearOrganizations() {
      localStorage.removeItem(ORGANIZATION_MEMBERSHIPS)
      set(nothing)
    },
  }
})

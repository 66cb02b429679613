import { useOrganizationStore } from '#renderer/session'
import type { ApiResult, ExtensionRegistration, RegistryFilter } from '#shared/cloud'
import { latestAnswer } from '#shared/lib'
import { dataOf } from './answers.ts'

type Entries = readonly ExtensionRegistration[]

/** What a store holds of one of the registries. */
export interface RegistryLists {
  readonly featured: Entries
  readonly official: Entries
  /** Entries of all organizations to which the person belongs. */
  readonly organization: Entries
  /** Those that the person has published. */
  readonly mine: Entries
  /** Those of which the person has a copy here, as they are now. */
  readonly installed: Entries
}

export interface RegistryLoads {
  loadFeatured(): Promise<void>
  loadOfficial(): Promise<void>
  loadOrganizations(organizationIds: readonly string[]): Promise<void>
  loadMine(): Promise<void>
  loadInstalled(ids: readonly string[]): Promise<void>
  /** Searches the marketplace: anew with `replace`, otherwise for what follows those that were found. */
  loadPublic(filter?: RegistryFilter, replace?: boolean): Promise<void>
}

export const noLists: RegistryLists = {
  featured: [],
  official: [],
  organization: [],
  mine: [],
  installed: [],
}

/** Loads the lists in which what the person shares or withdraws comes and goes. */
export const reloadShared = async ({ loadMine, loadOrganizations }: RegistryLoads): Promise<void> => {
  const { memberships } = useOrganizationStore.getState()
  await Promise.all([loadMine(), loadOrganizations(memberships.map(({ organizationId }) => organizationId))])
}

type Answer = Promise<ApiResult<ExtensionRegistration[]>>

/** How one of the registries is asked for its entries. */
export interface RegistryReads {
  featured(): Answer
  official(): Answer
  ofOrganization(id: string): Answer
  mine(): Answer
  byId(id: string): Promise<ApiResult<ExtensionRegistration>>
  /** Gives one page of the marketplace. */
  search(filter: RegistryFilter, skip: number): Answer
}

const withoutRepeats = (entries: Entries): Entries => [
  ...new Map(entries.map((entry) => [entry.id, entry])).values(),
]

/** Loads the lists of a store. One that can't be had stays as it was. */
export const registryLoads = (
  reads: RegistryReads,
  take: (lists: Partial<RegistryLists>) => void,
  found: { readonly get: () => Entries; readonly set: (entries: Entries) => void },
): RegistryLoads => {
  const featured = latestAnswer(() => dataOf(reads.featured()))
  const official = latestAnswer(() => dataOf(reads.official()))
  const mine = latestAnswer(() => dataOf(reads.mine()))
  const organizations = latestAnswer(async (ids: readonly string[]) =>
    withoutRepeats((await Promise.all(ids.map((id) => dataOf(reads.ofOrganization(id))))).flat()),
  )
  const installed = latestAnswer(async (ids: readonly string[]) => {
    const answers = await Promise.allSettled(ids.map((id) => dataOf(reads.byId(id))))
    // One that was withdrawn can't be had any more.
    return answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []))
  })
  const search = latestAnswer(async (filter: RegistryFilter, before: Entries) =>
    withoutRepeats([...before, ...(await dataOf(reads.search(filter, before.length)))]),
  )
  const load =
    <Question extends unknown[]>(
      ask: (...question: Question) => Promise<{ answer: Entries | null } | undefined>,
      keep: (entries: Entries) => void,
    ) =>
    async (...question: Question): Promise<void> => {
      const latest = await ask(...question)
      if (latest?.answer) keep(latest.answer)
    }
  const loadFound = load(search, found.set)
  return {
    loadFeatured: load(featured, (entries) => take({ featured: entries })),
    loadOfficial: load(official, (entries) => take({ official: entries })),
    loadOrganizations: load(organizations, (entries) => take({ organization: entries })),
    loadMine: load(mine, (entries) => take({ mine: entries })),
    loadInstalled: load(installed, (entries) => take({ installed: entries })),
    loadPublic: (filter = {}, replace = true) => loadFound(filter, replace ? [] : found.get()),
  }
}

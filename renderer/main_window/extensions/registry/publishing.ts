import type {
  ApiResult,
  ExtensionRegistration,
  PublishRequest,
  SkillRegistryRequest,
  SubmitRequest,
} from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { dataOf } from './answers.ts'

/** How the person presents what they share, and to whom. */
export interface ShareMetadata {
  readonly displayName: string
  readonly description: string
  readonly shortDescription: string
  readonly iconUrl?: string
  readonly darkModeIconUrl?: string
  readonly categories: readonly string[]
  /** The registry counts when it is left out. */
  readonly version?: string
  /** The organization whose members get it; without one it is for everybody, once it was reviewed. */
  readonly organizationId?: string
  /** For the reviewer. */
  readonly notes?: string
}

type Answer = Promise<ApiResult<ExtensionRegistration>>

/** How one of the registries takes what people publish. */
export interface RegistryWrites<Request> {
  mine(): Promise<ApiResult<ExtensionRegistration[]>>
  create(request: Request): Answer
  update(id: string, request: Request): Answer
  publish(id: string, to: PublishRequest): Answer
  submit(id: string, request: SubmitRequest): Answer
}

/** How the registry shows what is shared, whatever it is. The registry itself counts the versions. */
export const presentationOf = (
  name: string,
  { displayName, description, shortDescription, iconUrl, darkModeIconUrl, categories }: ShareMetadata,
): SkillRegistryRequest => ({
  name,
  displayName: displayName.trim() || titleOf(name),
  description,
  shortDescription,
  iconUrl: iconUrl?.trim() || undefined,
  darkModeIconUrl: darkModeIconUrl?.trim() || undefined,
  categories: [...categories],
})

/** Turns "weekly-report" into "Weekly Report". */
export const titleOf = (name: string): string =>
  name
    .split('-')
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')

interface Publication<Request> {
  readonly request: Request
  readonly item: Pick<SkillSummary | McpServer, 'remoteId' | 'sharedId' | 'source'>
  readonly to: Pick<ShareMetadata, 'organizationId' | 'notes'>
  /** Runs as soon as there is an entry: whoever tries again after a failure gets no second one. */
  prepare(entry: ExtensionRegistration, isCopy: boolean): Promise<void>
}

/** Nobody but the person has ever seen it, as when it was made and the cloud's answer got lost. */
const isUnseen = ({ publicationStatus, organizationId, installCount }: ExtensionRegistration): boolean =>
  publicationStatus === 'NotSubmitted' && !organizationId && !installCount

/**
 * Brings something into the registry, or up to date there, and asks for others to see it. What somebody else has
 * published goes out as a copy: an entry of the person's own, which leaves what they have installed with its author.
 */
export const publishEntry = async <Request extends { readonly name: string }>(
  registry: RegistryWrites<Request>,
  { request, item, to, prepare }: Publication<Request>,
): Promise<ExtensionRegistration> => {
  const mine = await dataOf(registry.mine())
  const { remoteId, sharedId, source } = item
  const isMine = mine.some(({ id }) => id === remoteId)
  const isCopy = Boolean(remoteId) && !isMine && source !== 'user'
  const own =
    mine.find(({ id }) => id === (isCopy ? sharedId : remoteId)) ??
    (remoteId && !isCopy ? undefined : mine.find((entry) => entry.name === request.name && isUnseen(entry)))
  const entry = await dataOf(own ? registry.update(own.id, request) : registry.create(request))
  await prepare(entry, isCopy)
  return dataOf(
    to.organizationId
      ? registry.publish(entry.id, { organizationId: to.organizationId })
      : registry.submit(entry.id, { notes: to.notes?.trim() || undefined }),
  )
}

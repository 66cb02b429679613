import { create } from 'zustand'
import { useSkillsStore } from '#renderer/extensions/stores'
import { cloud } from '#renderer/session'
import type { ExtensionRegistration, SkillRegistryRequest } from '#shared/cloud'
import { publish } from '#shared/events'
import type { SkillSummary } from '#shared/extensions'
import { ToldError } from '#shared/lib'
import { i18n } from '#shared/localization'
import { dataOf } from './answers.ts'
import { type Outcome, registryOperations } from './operations.ts'
import { presentationOf, publishEntry, type RegistryWrites, type ShareMetadata } from './publishing.ts'
import {
  noLists,
  type RegistryLists,
  type RegistryLoads,
  registryLoads,
  reloadShared,
} from './registry-lists.ts'

interface SkillsRemoteState extends RegistryLists, RegistryLoads {
  /** What the last search of the marketplace found. */
  readonly publicSkills: readonly ExtensionRegistration[]

  installSkill(entry: ExtensionRegistration): Promise<Outcome>
  /** Installs the newest version of a skill that came from the registry. */
  syncSkill(skill: SkillSummary): Promise<Outcome>
  publishSkill(skill: SkillSummary, metadata: ShareMetadata): Promise<Outcome>
  withdrawSkill(skill: SkillSummary): Promise<Outcome>
}

const registry: RegistryWrites<SkillRegistryRequest> = {
  mine: () => cloud().skills.getMySkills(),
  create: (request) => cloud().skills.createSkill(request),
  update: (id, request) => cloud().skills.updateSkill(id, request),
  publish: (id, to) => cloud().skills.publishSkill(id, to),
  submit: (id, request) => cloud().skills.submitSkillForReview(id, request),
}

const install = async (entry: ExtensionRegistration, source?: 'user') => {
  const { id, displayName, organizationId, isOfficial } = entry
  const { url, checksum, version } = await dataOf(cloud().skills.getSkillPackageDownload(id))
  const reach = organizationId ? 'organization' : 'public'
  const { name, changesKeptIn } = await useSkillsStore.getState().installFromUrl(url, {
    displayName,
    remoteId: id,
    remoteVersion: version,
    remoteChecksum: checksum,
    ...(organizationId && { organizationId }),
    isOfficial,
    visibility: reach,
    source: source ?? (organizationId ? 'organization' : 'marketplace'),
  })
  await useSkillsStore.getState().load()
  if (changesKeptIn)
    publish('alertSuccess', {
      message: i18n.t('common:extensions.changesKept', { name, copy: changesKeptIn }),
    })
}

const packageOf = async ({ id, name }: SkillSummary) => {
  const bundle = await useSkillsStore.getState().exportBundle(id)
  if ('secretIn' in bundle)
    throw new ToldError(i18n.t('common:extensions.publish.secretInFile', { file: bundle.secretIn }))
  const bytes = Uint8Array.from(atob(bundle.archive), (letter) => letter.charCodeAt(0))
  const file = new File([bytes], `${name}.zip`, { type: 'application/zip' })
  return { file, remoteFingerprint: bundle.fingerprint }
}

const share = async (skill: SkillSummary, metadata: ShareMetadata): Promise<void> => {
  const { id, name } = skill
  const { setRemoteMeta } = useSkillsStore.getState()
  // Before anything is told to the registry: what must not be shared leaves no trace there.
  const { file, remoteFingerprint } = await packageOf(skill)
  let isOwn = true
  await publishEntry(registry, {
    request: presentationOf(name, metadata),
    item: skill,
    to: metadata,
    async prepare(entry, isCopy) {
      isOwn = !isCopy
      await setRemoteMeta(id, isCopy ? { sharedId: entry.id } : { remoteId: entry.id })
      const { version, checksum } = await dataOf(cloud().skills.uploadSkillPackage(entry.id, file))
      if (isOwn)
        await setRemoteMeta(id, { remoteVersion: version, remoteChecksum: checksum, remoteFingerprint })
    },
  })
  const { organizationId } = metadata
  if (isOwn)
    await setRemoteMeta(
      id,
      organizationId ? { organizationId, visibility: 'organization' } : { visibility: 'public' },
    )
}

/** The registry of skills, as far as this window has asked for it. */
export const useAgentSkillsRemoteStore = create<SkillsRemoteState>()((set, get) => {
  const run = registryOperations()
  return {
    ...noLists,
    publicSkills: [],
    ...registryLoads(
      {
        featured: () => cloud().skills.getFeaturedSkills(),
        official: () => cloud().skills.getOfficialSkills(),
        ofOrganization: (id) => cloud().skills.getOrganizationSkills(id),
        mine: () => cloud().skills.getMySkills(),
        byId: (id) => cloud().skills.getSkillById(id),
        search: (filter, skip) => cloud().skills.getPublicSkills(filter, skip),
      },
      set,
      { get: () => get().publicSkills, set: (publicSkills) => set({ publicSkills }) },
    ),
    installSkill: (entry) => run(() => install(entry)),
    syncSkill: ({ remoteId = '', source }) =>
      run(async () =>
        install(await dataOf(cloud().skills.getSkillById(remoteId)), source === 'user' ? source : undefined),
      ),
    publishSkill: (skill, metadata) => run(() => share(skill, metadata).finally(() => reloadShared(get()))),
    withdrawSkill: ({ remoteId = '', sharedId = remoteId }) =>
      run(async () => {
        await dataOf(cloud().skills.withdrawSkill(sharedId))
        await reloadShared(get())
      }),
  }
})

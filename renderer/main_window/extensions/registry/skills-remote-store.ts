import { create } from 'zustand'
import { cloud } from '#renderer/session'
import type { ExtensionRegistration } from '#shared/cloud'
import type { SkillSummary } from '#shared/extensions'
import { registryOperations } from './operations.ts'
import { noLists, type RegistryLists, type RegistryLoads, registryLoads } from './registry-lists.ts'
import type { ShareMetadata } from './share-metadata.ts'

interface SkillsRemoteState extends RegistryLists, RegistryLoads {
  /** What the last search of the marketplace found. */
  readonly publicSkills: readonly ExtensionRegistration[]

  // Each of these has failed when `error` is set afterwards.
  installSkill(entry: ExtensionRegistration): Promise<void>
  /** Installs the newest version of a skill that came from the registry. */
  syncSkill(skill: SkillSummary): Promise<void>
  publishSkill(skill: SkillSummary, metadata: ShareMetadata): Promise<void>
  withdrawSkill(skill: SkillSummary): Promise<void>
}

/** The registry of skills, as far as this window has asked for it. */
export const useAgentSkillsRemoteStore = create<SkillsRemoteState>()((set, get) => {
  const run = registryOperations((error) => set({ error }))
  const missing = () => run(() => Promise.reject(new Error('This is not possible yet.')))
  return {
    ...noLists,
    publicSkills: [],
    ...registryLoads(
      {
        featured: () => cloud().skills.getFeaturedSkills(),
        official: () => cloud().skills.getOfficialSkills(),
        ofOrganization: (id) => cloud().skills.getOrganizationSkills(id),
        mine: () => cloud().skills.getMySkills(),
        search: (filter, skip) => cloud().skills.getPublicSkills(filter, skip),
      },
      set,
      { get: () => get().publicSkills, set: (publicSkills) => set({ publicSkills }) },
    ),
    installSkill: missing,
    syncSkill: missing,
    publishSkill: missing,
    withdrawSkill: missing,
  }
})

/**
 * What other people share, as a window knows it from the cloud's registries, and what can be done with it.
 *
 * For others:
 * - `useAgentSkillsRemoteStore`, `useMcpRemoteStore`: the lists of the registries; installs, shares and withdraws
 * - `useRegistryOperation`: how one of these goes, for a screen
 * - `useSkillRegistrySync`, `useMcpRegistrySync`: load what concerns the person as long as a screen shows it
 * - `usePublication`: what the registry knows of something that is installed
 */
export { useMcpRemoteStore } from './mcp-remote-store.ts'
export type { Outcome } from './operations.ts'
export { type Publication, usePublication } from './publication.ts'
export { type ShareMetadata, titleOf } from './publishing.ts'
export type { RegistryLists, RegistryLoads } from './registry-lists.ts'
export { registrySignOut } from './sign-out.ts'
export { useAgentSkillsRemoteStore } from './skills-remote-store.ts'
export { useRegistryOperation } from './use-registry-operation.ts'
export { useMcpRegistrySync, useSkillRegistrySync } from './use-registry-sync.ts'

/**
 * What people's organizations allow them with skills and connectors.
 *
 * For others:
 * - `useExtensionGovernance`: the rules, for what a screen offers
 * - `useSkillGovernanceGate`, `useMcpGovernanceGate` with a `GovernanceBlockedDialog`: ask before something is done
 * - `Governed`: opens an extension, or tells why it can't be opened
 */
export { blockedMessage, GovernanceBlockedDialog, GovernanceBlockNotice } from './block-notice.tsx'
export { useExtensionGovernanceEnforcement } from './enforcement.ts'
export { Governed } from './governed.tsx'
export { type ExtensionGovernance, resolveExtensionGovernance } from './rules.ts'
export {
  type GovernanceGate,
  useExtensionGovernance,
  useMcpGovernanceGate,
  useSkillGovernanceGate,
} from './use-governance.ts'

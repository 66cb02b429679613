import { useMemo, useState } from 'react'
import { type SkillMode, skillModeUpdate, useMcpStore, useSkillsStore } from '#renderer/extensions/stores'
import { useOrganizationStore } from '#renderer/session'
import type { ExtensionKind } from '#shared/cloud'
import type { ExtensionOrigin } from '#shared/extensions'
import { type ExtensionGovernance, resolveExtensionGovernance } from './rules.ts'

export const useExtensionGovernance = (kind: ExtensionKind): ExtensionGovernance =>
  useOrganizationStore(({ memberships }) => resolveExtensionGovernance(memberships, kind))

type InstalledItem = ExtensionOrigin & { readonly id: string }

/** Asks the rules before something is done, and keeps what they forbade until the person has read it. */
export interface GovernanceGate {
  readonly governance: ExtensionGovernance
  /** What was forbidden last, for a `GovernanceBlockedDialog`. */
  readonly blocked: 'use' | 'create' | null
  dismissBlocked(): void
  requireAccess(item: InstalledItem): boolean
  requirePersonal(): boolean
  /** Whoever may not use it can still switch it off. */
  setMode(item: InstalledItem, mode: SkillMode): Promise<void>
}

const useGate = (
  kind: ExtensionKind,
  apply: (id: string, mode: SkillMode) => Promise<unknown>,
): GovernanceGate => {
  const governance = useExtensionGovernance(kind)
  const [blocked, setBlocked] = useState<GovernanceGate['blocked']>(null)
  return useMemo(() => {
    const pass = (isAllowed: boolean, otherwise: 'use' | 'create') => {
      if (!isAllowed) setBlocked(otherwise)
      return isAllowed
    }
    const requireAccess = (item: InstalledItem) => pass(governance.canAccessInstalled(item), 'use')
    return {
      governance,
      blocked,
      dismissBlocked: () => setBlocked(null),
      requireAccess,
      requirePersonal: () => pass(governance.allowsPersonal, 'create'),
      async setMode(item, mode) {
        if (mode === 'off' || requireAccess(item)) await apply(item.id, mode)
      },
    }
  }, [governance, blocked, apply])
}

const applySkillMode = (id: string, mode: SkillMode) =>
  useSkillsStore.getState().updateSkill(skillModeUpdate(id, mode))
const applyMcpMode = (id: string, mode: SkillMode) =>
  useMcpStore.getState().updateServer(skillModeUpdate(id, mode))

export const useSkillGovernanceGate = (): GovernanceGate => useGate('skill', applySkillMode)
export const useMcpGovernanceGate = (): GovernanceGate => useGate('mcp', applyMcpMode)

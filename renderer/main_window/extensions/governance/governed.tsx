import { type ReactNode, useState } from 'react'
import type { ExtensionOrigin } from '#shared/extensions'
import { GovernanceBlockNotice } from './block-notice.tsx'
import { useExtensionGovernance } from './use-governance.ts'

interface GovernedProps {
  extensionType: 'skill' | 'tool'
  /** What is to be opened. Without one, something new of the person's own. */
  item?: ExtensionOrigin
  onClose(): void
  children: ReactNode
}

/**
 * Opens an extension if the person's organizations allow it, and otherwise tells why not. What is open already stays:
 * somebody may be writing in it.
 */
export const Governed = ({ extensionType, item, onClose, children }: GovernedProps) => {
  const rules = useExtensionGovernance(extensionType === 'tool' ? 'mcp' : 'skill')
  const [isAllowed] = useState(item ? rules.canAccessInstalled(item) : rules.allowsPersonal)
  if (isAllowed) return children
  return (
    <GovernanceBlockNotice
      variant={item ? 'use' : 'create'}
      componentType="dialog"
      extensionType={extensionType}
      onClose={onClose}
    />
  )
}

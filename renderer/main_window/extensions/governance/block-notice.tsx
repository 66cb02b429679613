import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { BannerCard } from '#renderer/design-system/notices'
import type { GovernanceGate } from './use-governance.ts'

interface Blocked {
  readonly variant: 'create' | 'install' | 'use'
  /** A tool is a connector. */
  readonly extensionType: 'skill' | 'tool'
}

/** Says what an organization doesn't allow, and who could change that. */
export const blockedMessage = (t: TFunction, { variant, extensionType }: Blocked): string => {
  const type = t(`common:extensions.type.${extensionType}`)
  const permission = (name: string) =>
    t(`common:organization.governance.extensions.permissions.${name}`, { type })
  return `${permission(`${variant}Blocked`)} ${permission('askAdmin')}`
}

interface GovernanceBlockNoticeProps extends Blocked {
  componentType: 'banner' | 'dialog'
  /** A banner can't be closed. */
  onClose?(): void
}

/** Says that an organization doesn't allow it, and who could change that. */
export const GovernanceBlockNotice = ({
  variant,
  componentType,
  extensionType,
  onClose,
}: GovernanceBlockNoticeProps) => {
  const { t } = useTranslation()
  const title = t('common:organization.noAccess.title')
  const message = blockedMessage(t, { variant, extensionType })
  if (componentType === 'banner')
    return <BannerCard color="warning" icon="warning" title={title} subtitle={message} />
  return (
    <ConfirmDialog
      open
      title={title}
      description={message}
      onClose={onClose}
      onConfirm={onClose}
      confirmButtonText={t('common:close')}
    />
  )
}

interface GovernanceBlockedDialogProps extends Pick<GovernanceBlockNoticeProps, 'extensionType'> {
  gate: GovernanceGate
}

/** Tells what a gate has refused. Each screen with a gate needs one for it. */
export const GovernanceBlockedDialog = ({ gate, extensionType }: GovernanceBlockedDialogProps) =>
  gate.blocked && (
    <GovernanceBlockNotice
      variant={gate.blocked}
      componentType="dialog"
      extensionType={extensionType}
      onClose={gate.dismissBlocked}
    />
  )

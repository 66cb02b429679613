import { useTranslation } from 'react-i18next'
import { classifyRegistrationProvenance } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { useRegistryOperation } from '#renderer/extensions/registry'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import { publish } from '#shared/events'
import { offerKinds } from './kinds.ts'

interface Installation {
  readonly isInstalling: boolean
  /** Missing when an organization doesn't allow that. */
  readonly install: (() => Promise<void>) | undefined
}

export const useInstall = (
  kind: ExtensionKind,
  entry: ExtensionRegistration,
  onInstalled?: () => void,
): Installation => {
  const { t } = useTranslation()
  const { canAccess } = useExtensionGovernance(kind)
  const { busy: isInstalling, run } = useRegistryOperation()
  const install = async () => {
    if (isInstalling) return
    if ((await run(() => offerKinds[kind].install(entry))) !== null) {
      publish('alertError', { message: t('common:extensions.installError') })
      return
    }
    publish('alertSuccess', { message: t('common:extensions.installed') })
    onInstalled?.()
  }
  const isAllowed = canAccess(classifyRegistrationProvenance(entry), entry.organizationId)
  return { isInstalling, install: isAllowed ? install : undefined }
}

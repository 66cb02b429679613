import { useTranslation } from 'react-i18next'
import type { ExtensionGovernance } from '#renderer/extensions/governance'
import {
  type Outcome,
  type Publication,
  type ShareMetadata,
  useRegistryOperation,
} from '#renderer/extensions/registry'
import type { ExtensionKind } from '#shared/cloud'
import { publish } from '#shared/events'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { ExtensionShareDialog } from './share-dialog.tsx'

const SHORT = 140

interface ShareExtensionProps {
  kind: ExtensionKind
  item: SkillSummary | McpServer
  publication: Publication
  governance: ExtensionGovernance
  share(metadata: ShareMetadata): Promise<Outcome>
  withdraw(): Promise<Outcome>
  onClose(): void
}

/** Shares a skill or a connector, as it is presented in the registry already or as it describes itself. */
export const ShareExtension = ({
  kind,
  item: { name, description },
  publication: { own },
  governance: { eligibleOrgs, allowsPublicMarketplace },
  share,
  withdraw,
  onClose,
}: ShareExtensionProps) => {
  const { t } = useTranslation()
  const { busy, error, run } = useRegistryOperation()
  const shareWith = async (metadata: ShareMetadata) => {
    const failure = await run(() => share(metadata))
    if (failure !== null) throw new Error(`${name} was not shared: ${failure}`)
    const { organizationId, displayName } = metadata
    const org = eligibleOrgs.find((one) => one.organizationId === organizationId)?.name
    publish('alertSuccess', {
      message: t(`common:extensions.publish.${organizationId ? 'shared' : 'submitted'}`, {
        name: displayName,
        org,
      }),
    })
  }
  return (
    <ExtensionShareDialog
      kind={kind}
      extensionName={name}
      initialMetadata={
        own
          ? {
              ...own,
              iconUrl: own.iconUrl ?? '',
              darkModeIconUrl: own.darkModeIconUrl ?? '',
              categories: own.categories ?? [],
              version: undefined,
              organizationId: own.organizationId ?? undefined,
            }
          : { description, shortDescription: description.slice(0, SHORT) }
      }
      eligibleOrgs={eligibleOrgs}
      allowPublic={allowsPublicMarketplace}
      isShared={Boolean(own?.isPublic || own?.organizationId)}
      busy={busy}
      error={error}
      publicationStatus={own?.publicationStatus}
      lastReviewNotes={own?.lastReviewNotes}
      onPublish={shareWith}
      onWithdraw={() => void run(withdraw)}
      onClose={onClose}
    />
  )
}

import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { TinyLabel } from '#renderer/design-system/tiny'
import {
  classifyRegistrationProvenance,
  ExtensionDetailDialog,
  publishedIconUrl,
} from '#renderer/extensions/entries'
import { GovernanceBlockNotice } from '#renderer/extensions/governance'
import type { Rate } from '#renderer/extensions/ratings'
import type { ExtensionRegistration } from '#shared/cloud'
import { extensionTitle } from '#shared/extensions'
import { formatDownloadSize } from './download-size.ts'

const ShortDescription = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.875rem;
  font-style: italic;
`

const Progress = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
`

interface RegistrationDetailDialogProps {
  item: ExtensionRegistration
  type: 'skill' | 'tool'
  myRating?: number | null
  onRate?: Rate
  /** It is being installed. */
  busy: boolean
  /** Missing when an organization doesn't allow it. */
  onInstall?(): Promise<void>
  onClose(): void
}

/** What people read before they install an entry of the registry. */
export const RegistrationDetailDialog = ({
  item,
  type,
  myRating,
  onRate,
  busy,
  onInstall,
  onClose,
}: RegistrationDetailDialogProps) => {
  const { t, i18n } = useTranslation()
  const { mode } = useTheme()
  const { version, transportType, categories, packageSizeBytes, shortDescription } = item
  const description = item.description || shortDescription
  const fact = (name: string, value: string | number | null | undefined | false) =>
    value ? [{ label: t(`common:extensions.detail.${name}`), value: String(value) }] : []
  return (
    <ExtensionDetailDialog
      type={type}
      title={extensionTitle(item)}
      imageSrc={publishedIconUrl(item, mode)}
      tags={
        item.isFeatured && (
          <TinyLabel icon="star" variant="accent_2" title={t('common:extensions.detail.featured')} />
        )
      }
      provenance={classifyRegistrationProvenance(item)}
      facts={[
        ...fact('version', version && `v${version}`),
        ...fact('transport', transportType && t(`common:mcp.transport.${transportType.toLowerCase()}`)),
        ...fact('categories', categories?.join(', ')),
        ...fact('size', packageSizeBytes && formatDownloadSize(packageSizeBytes, i18n.language)),
      ]}
      notice={
        !onInstall && <GovernanceBlockNotice variant="install" componentType="banner" extensionType={type} />
      }
      description={description}
      stats={item}
      myRating={myRating}
      onRate={onRate}
      action={
        onInstall && {
          label: t('common:extensions.install'),
          icon: 'download',
          disabled: busy,
          onClick: () => void onInstall(),
        }
      }
      onClose={onClose}
    >
      {shortDescription && shortDescription !== description && (
        <ShortDescription>{shortDescription}</ShortDescription>
      )}
      {busy && (
        <Progress role="status">
          <Icon name="download" size={1.125} />
          {t('common:extensions.detail.installing')}
        </Progress>
      )}
    </ExtensionDetailDialog>
  )
}

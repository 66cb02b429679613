import { memo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import {
  classifyRegistrationProvenance,
  EntryCard,
  extensionKinds,
  manageRoute,
  provenanceLabel,
  publishedIconUrl,
} from '#renderer/extensions/entries'
import { ExtensionRatingSummary } from '#renderer/extensions/ratings'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import { extensionTitle } from '#shared/extensions'
import { RegistrationDetailDialog } from './registration-detail-dialog.tsx'
import { useExtensionRating } from './use-extension-rating.ts'
import { useInstall } from './use-install.ts'

const Lower = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0 0.25rem;
  margin-bottom: -0.375rem;
`

/** Its text ends where those above do. */
const Action = styled(EasyButton).attrs({ $color: 'simple' })`
  margin-inline: auto -0.5rem;
  padding-inline: 0.5rem;
  font-size: 0.875rem;
  font-weight: 600;
`

const InstallAction = styled(Action)`
  &&:enabled {
    color: ${({ theme }) => theme.color.link};
  }
`

interface ExtensionInstallCardProps {
  item: ExtensionRegistration
  kind: ExtensionKind
  id?: string
  /** Of what opens it. */
  pressId?: string
  isInstalled?: boolean
}

/** One entry of the registry: a press opens it, or the copy that is installed. */
export const ExtensionInstallCard = memo(
  ({ item, kind, id, pressId, isInstalled = false }: ExtensionInstallCardProps) => {
    const { t } = useTranslation()
    const navigate = useNavigate()
    const { mode } = useTheme()
    const { myRating, rate } = useExtensionRating(kind, item)
    const [isOpen, setIsOpen] = useState(false)
    const manage = () => void navigate(manageRoute(kind, item.id))
    const { isInstalling, install } = useInstall(kind, item, () => {
      setIsOpen(false)
      manage()
    })
    const title = extensionTitle(item)
    const { type } = extensionKinds[kind]
    return (
      <>
        <EntryCard
          id={id}
          pressId={pressId}
          type={type}
          title={title}
          description={item.shortDescription || item.description}
          descriptionPrefix={provenanceLabel(classifyRegistrationProvenance(item), t)}
          src={publishedIconUrl(item, mode)}
          onClick={isInstalled ? manage : () => setIsOpen(true)}
        >
          {/* Each card has the same buttons: whoever can't see it hears whose they are. */}
          <Lower role="group" aria-label={title}>
            <ExtensionRatingSummary
              title={title}
              averageRating={item.averageRating}
              ratingCount={item.ratingCount}
              myRating={myRating}
              onRate={rate}
            />
            {isInstalled ? (
              <Action startIcon="check" onClick={manage}>
                {t('common:extensions.installed')}
              </Action>
            ) : (
              install && (
                <InstallAction startIcon="download" disabled={isInstalling} onClick={() => void install()}>
                  {t('common:extensions.install')}
                </InstallAction>
              )
            )}
          </Lower>
        </EntryCard>
        {isOpen && (
          <RegistrationDetailDialog
            item={item}
            type={type}
            myRating={myRating}
            onRate={rate}
            busy={isInstalling}
            onInstall={install}
            onClose={() => setIsOpen(false)}
          />
        )}
      </>
    )
  },
)

import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { TinyLabel } from '#renderer/design-system/tiny'
import { reviewStatusChip } from '#renderer/extensions/entries'
import { type Outcome, type Publication, useRegistryOperation } from '#renderer/extensions/registry'
import { publish } from '#shared/events'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem 0.75rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

interface PublicationStateProps {
  publication: Publication
  /** Installs the newer version. */
  sync(): Promise<Outcome>
}

/** How far the review of the person's own entry is, and whether there is a newer version of what they have. */
export const PublicationState = ({ publication: { own, hasUpdate }, sync }: PublicationStateProps) => {
  const { t } = useTranslation()
  const { busy, run } = useRegistryOperation()
  const chip = own && reviewStatusChip(t, own.publicationStatus)
  const update = async (pressed: HTMLElement) => {
    const card = pressed.closest('[role=article]')
    const error = await run(sync)
    if (error !== null) publish('alertError', { message: error || t('common:extensions.failed') })
    // The button goes with its sentence, and the keyboard would begin at the top of the page.
    else card?.querySelector<HTMLElement>('button, a')?.focus({ preventScroll: true })
  }
  return (
    <>
      {chip && (
        <Line>
          <TinyLabel variant={chip.variant} icon={chip.icon} title={chip.label} tooltip={chip.title} />
        </Line>
      )}
      {hasUpdate && (
        <Line>
          {t('common:extensions.updateAvailable')}
          <EasyButton
            startIcon="download"
            disabled={busy}
            onClick={({ currentTarget }) => void update(currentTarget)}
          >
            {t('common:extensions.sync')}
          </EasyButton>
        </Line>
      )}
    </>
  )
}

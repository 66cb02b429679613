import { useTranslation } from 'react-i18next'
import { css, keyframes, styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { Button } from '../buttons/index.ts'
import { Icon } from '../icons/index.ts'

const Card = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.25rem;
  width: 100%;
  padding: 1rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.tint};
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
  font-variant-numeric: tabular-nums;
  text-align: center;
  overflow-wrap: anywhere;
`

const Picture = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

const Title = styled.strong`
  color: ${({ theme }) => theme.color.text};
  font-size: 0.9375rem;
  font-weight: 600;
`

const Percent = styled.span`
  color: ${({ theme }) => theme.color.text};
  font-size: 1.25rem;
  font-weight: 600;
`

const toAndFro = keyframes`
  from { margin-inline-start: 0; }
  to { margin-inline-start: 60%; }
`

const Bar = styled.div<{ $percent: number }>`
  width: 100%;
  height: 0.375rem;
  margin-block: 0.5rem 0.25rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.border};
  overflow: hidden;

  &::before {
    display: block;
    width: ${({ $percent }) => $percent || 40}%;
    height: 100%;
    border-radius: inherit;
    background: ${({ theme }) => theme.color.accent};
    content: '';
    ${({ $percent }) => !$percent && 'margin-inline-start: 30%;'}
  }

  @media (prefers-reduced-motion: no-preference) {
    &::before {
      ${({ $percent }) =>
        !$percent &&
        css`
          animation: ${toAndFro} 1.2s ease-in-out infinite alternate;
        `}
    }
  }

  /* Contrast themes paint over every ground. */
  @media (forced-colors: active) {
    background: ButtonFace;
    outline: 1px solid ButtonText;
    forced-color-adjust: none;

    &::before {
      background: Highlight;
    }
  }
`

const Cancel = styled(Button)`
  && {
    width: auto;
    min-width: 7rem;
    margin-top: 0.5rem;
  }
`

interface DownloadProgressCardProps {
  icon?: IconName
  title?: string
  progressLabel?: string
  /** In per cent. Without one it isn't known how far the download is. */
  downloadProgress?: number
  downloadTotalSize?: string
  downloadSpeed?: string
  downloadTimeRemaining?: string
  downloadMessage?: string
  onCancel?(): void
}

/** How far a download is. Every line is there only when something is known for it. */
export const DownloadProgressCard = ({
  icon,
  title,
  progressLabel,
  downloadProgress = 0,
  downloadTotalSize,
  downloadSpeed,
  downloadTimeRemaining,
  downloadMessage,
  onCancel,
}: DownloadProgressCardProps) => {
  const { t } = useTranslation()
  const percent = Math.min(100, Math.max(0, downloadProgress))
  return (
    <Card>
      {icon && <Picture name={icon} size={25} />}
      {title && <Title>{title}</Title>}
      <Bar
        $percent={percent}
        role="progressbar"
        aria-label={title ?? t('common:loading')}
        aria-valuenow={percent || undefined}
      />
      {percent > 0 && <Percent>{Math.round(percent)}%</Percent>}
      {progressLabel && <span>{progressLabel}</span>}
      {downloadTotalSize && (
        <span>{t('common:intelligentTasks.loading.totalSize', { value: downloadTotalSize })}</span>
      )}
      {downloadSpeed && <span>{t('common:intelligentTasks.loading.speed', { value: downloadSpeed })}</span>}
      {downloadTimeRemaining && (
        <span>{t('common:intelligentTasks.loading.timeRemaining', { value: downloadTimeRemaining })}</span>
      )}
      {downloadMessage && <span>{downloadMessage}</span>}
      {onCancel && (
        <Cancel $color="secondary" $size="xsmall" onClick={() => onCancel()}>
          {t('common:cancel')}
        </Cancel>
      )}
    </Card>
  )
}

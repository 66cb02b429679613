import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { TinyMetric } from '#renderer/design-system/tiny'
import { VisuallyHidden } from '#renderer/design-system/type'
import type { ExtensionRegistration } from '#shared/cloud'
import { formatLargeNumber } from '#shared/lib'
import { borderRadius } from '#shared/theme'
import { Stars } from './stars.tsx'

/** Fewer ratings would say more about who gave them than about what they are for. */
const MIN_PUBLIC_RATINGS = 5

export type RatingStats = Partial<
  Pick<ExtensionRegistration, 'averageRating' | 'ratingCount' | 'installCount' | 'commentCount'>
>

/** The average, once enough people have rated it. */
export const publicAverageOf = ({ averageRating, ratingCount }: RatingStats): number | undefined =>
  (ratingCount ?? 0) >= MIN_PUBLIC_RATINGS ? (averageRating ?? undefined) : undefined

const Facts = styled.span`
  position: relative;
  display: inline-flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.125rem 0.875rem;
  min-height: 2.5rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

/** Lies over the numbers: whoever works by voice calls it by what it does. */
const Cover = styled.button`
  position: absolute;
  inset: 0 -0.25rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.sm};
  background: none;
  cursor: pointer;
`

const Average = styled.span`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  font-weight: 600;
`

export interface RatingSummaryProps extends RatingStats {
  /** Names the numbers only to screen readers. */
  compact?: boolean
  /** Shows empty stars as long as there are too few ratings for an average. */
  showEmptyRating?: boolean
  /** Makes it a button, with which people say what they think. */
  onClick?(): void
}

/** What people think of an entry, and how many use it. */
export const RatingSummary = ({
  averageRating,
  ratingCount,
  installCount,
  commentCount,
  compact = false,
  showEmptyRating = false,
  onClick,
}: RatingSummaryProps) => {
  const { t, i18n } = useTranslation()
  const average = publicAverageOf({ averageRating, ratingCount })
  const metric = (value: number | null | undefined, icon: 'download' | 'chat', title: string) =>
    value !== undefined &&
    value !== null && (
      <TinyMetric
        icon={icon}
        value={formatLargeNumber(value, i18n.language, t)}
        title={title}
        hideLabel={compact}
      />
    )
  return (
    <Facts>
      {(average !== undefined || showEmptyRating) && (
        <Average>
          {average?.toLocaleString(i18n.language, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}
          <Stars value={average ?? 0} />
          <VisuallyHidden>
            {average === undefined
              ? t('common:rating.summary.noRatings')
              : t('common:rating.summary.ratingCount', { count: ratingCount })}
          </VisuallyHidden>
        </Average>
      )}
      {metric(installCount, 'download', t('common:rating.summary.installs', { count: installCount ?? 0 }))}
      {metric(commentCount, 'chat', t('common:rating.summary.comments', { count: commentCount ?? 0 }))}
      {onClick && (
        <Cover
          type="button"
          aria-label={t('common:rating.summary.openReview')}
          title={t('common:rating.summary.openReview')}
          onClick={() => onClick()}
        />
      )}
    </Facts>
  )
}

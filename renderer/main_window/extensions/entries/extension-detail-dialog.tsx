import { Fragment, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { RichDialog } from '#renderer/design-system/dialogs'
import { PictureOrIcon } from '#renderer/design-system/icons'
import type { Rate, RatingStats } from '#renderer/extensions/ratings'
import type { Provenance } from '#shared/extensions'
import type { IconName } from '#shared/theme'
import { DetailRating } from './detail-rating.tsx'
import { EXTENSION_TYPE_VISUALS, type ExtensionType, ExtensionTypeBadge } from './extension-type-badge.tsx'

const Tags = styled.span`
  display: inline-flex;
  flex-wrap: wrap;
  gap: 0.25rem;
`

const Body = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
`

const Part = styled.section`
  min-width: 0;
`

const PartHeader = styled.header`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem 1rem;
  margin-bottom: 0.5rem;
`

const PartTitle = styled.h3`
  margin: 0;
  font-size: 0.9375rem;
  font-weight: 600;
`

const PartDescription = styled.p`
  margin: 0 0 0.5rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  text-wrap: pretty;
`

interface DetailSectionProps {
  title: string
  description?: string
  /** What can be done with it, at the end of its heading. */
  end?: ReactNode
  children?: ReactNode
}

/** A titled part of the dialog. */
export const DetailSection = ({ title, description, end, children }: DetailSectionProps) => {
  const id = useId()
  return (
    <Part aria-labelledby={id}>
      <PartHeader>
        <PartTitle id={id}>{title}</PartTitle>
        {end}
      </PartHeader>
      {description && <PartDescription>{description}</PartDescription>}
      {children}
    </Part>
  )
}

/** A short text of the line below the title; its label shows when it is pointed at. */
interface Fact {
  value: string
  label?: string
}

interface ExtensionDetailDialogProps {
  type: ExtensionType
  title: string
  /** In the place of the type's. */
  icon?: IconName
  /** A picture in the place of the type's icon. */
  imageSrc?: string
  /** Beside the one that names the type. */
  tags?: ReactNode
  provenance: Provenance
  facts?: readonly Fact[]
  /** Before everything else that the dialog tells. */
  notice?: ReactNode
  description?: string
  headerActions?: ReactNode
  headerActionsLabel?: string
  /** What others think of it, when the registry knows it. */
  stats?: RatingStats
  myRating?: number | null
  /** Left out when the person may not rate it. */
  onRate?: Rate
  /** What can be done in the place of only closing. */
  action?: { label: string; icon: IconName; disabled: boolean; onClick(): void }
  children?: ReactNode
  onClose(): void
}

/** One skill or connector, with everything about it. */
export const ExtensionDetailDialog = ({
  type,
  icon = EXTENSION_TYPE_VISUALS[type].icon,
  imageSrc,
  tags,
  provenance,
  facts = [],
  stats,
  myRating,
  onRate,
  action,
  children,
  onClose,
  ...rest
}: ExtensionDetailDialogProps) => {
  const { t } = useTranslation()
  const close = t('common:close')
  return (
    <RichDialog
      {...rest}
      open
      fullWidth
      maxWidth="md"
      image={<PictureOrIcon src={imageSrc} name={icon} size={30} />}
      titleAdornment={
        <Tags>
          <ExtensionTypeBadge type={type} />
          {tags}
        </Tags>
      }
      subtitle={[{ value: t(`common:extensions.byline.${provenance}`) }, ...facts].map(
        ({ value, label }, index) => (
          <Fragment key={value}>
            {index > 0 && ' · '}
            <span title={label}>{value}</span>
          </Fragment>
        ),
      )}
      onClose={onClose}
      {...(action
        ? {
            onConfirm: action.onClick,
            confirmButtonText: action.label,
            confirmIcon: action.icon,
            confirmDisabled: action.disabled,
            onCancel: onClose,
            cancelButtonText: close,
          }
        : { onConfirm: onClose, confirmButtonText: close })}
    >
      <Body>
        {stats && <DetailRating subject={rest.title} stats={stats} myRating={myRating} onRate={onRate} />}
        {children}
      </Body>
    </RichDialog>
  )
}

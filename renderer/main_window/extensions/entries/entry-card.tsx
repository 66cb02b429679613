import type { ComponentProps, ReactNode } from 'react'
import { styled } from 'styled-components'
import { ClickableActionCard } from '#renderer/design-system/cards'
import type { IconName } from '#shared/theme'
import { EXTENSION_TYPE_VISUALS, type ExtensionType, ExtensionTypeBadge } from './extension-type-badge.tsx'

/** As many columns as fit, sharing the width. Offers say less than what one has, and may be narrower. */
export const EntryCards = styled.div<{ $areOffers?: boolean }>`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(${({ $areOffers }) => ($areOffers ? 13 : 18)}rem, 100%), 1fr));
  gap: 0.75rem;
`

/** Titles and texts as large as on the home page; what belongs to the card stands on its lower edge. */
const Card = styled(ClickableActionCard)`
  width: 100%;
  min-height: 0;
  gap: 0.5rem;

  h3 {
    font-size: 0.9375rem;
    line-height: 1.35;
    overflow-wrap: anywhere;
  }

  h3 + div {
    font-size: 0.8125rem;
  }

  .card-own-content {
    width: 100%;
    margin-top: auto;
  }

  .card-aligned-action-row {
    margin-block: 0 -0.375rem;
  }

  /* What stands alone on the lower edge. */
  div:not(.card-own-content) + .card-aligned-action-row,
  button + .card-aligned-action-row {
    margin-top: auto;
  }
`

const Tags = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: flex-end;
  gap: 0.25rem;
`

interface EntryCardProps extends Omit<ComponentProps<typeof ClickableActionCard>, 'name' | 'tagRow'> {
  type: ExtensionType
  /** In the place of the type's. */
  icon?: IconName
  /** Before the one that names the type. */
  tags?: ReactNode
}

/** One skill or connector. Its actions always show: who speaks or points with the head can't hover. */
export const EntryCard = ({ type, icon, tags, ...rest }: EntryCardProps) => (
  <Card
    size={26}
    {...rest}
    name={icon ?? EXTENSION_TYPE_VISUALS[type].icon}
    alwaysShowActions
    tagRow={
      <Tags>
        {tags}
        <ExtensionTypeBadge type={type} />
      </Tags>
    }
  />
)

import type { ComponentProps, ReactNode } from 'react'
import { styled } from 'styled-components'
import { Tag } from '../content/index.ts'
import type { Icon } from '../icons/index.ts'
import { CardStackWrap, InlineTagNodeWrap, WrapCardText } from './card-styles.ts'
import { AccentIcon, CardTexts, type Texts } from './simple-cards.tsx'

/** Where there is little room, the texts go below the icon and take all of it. */
const Row = styled(CardStackWrap)`
  flex-wrap: wrap;

  & > ${WrapCardText} {
    flex: 1 1 13rem;
  }
`

const RowIcon = styled(AccentIcon)`
  margin-inline-end: 0.75rem;
`

interface SettingsCardProps extends Texts, Omit<ComponentProps<typeof Icon>, 'title' | 'id'> {
  /** Of the row. */
  id?: string
  statusText?: string
  /** Tags, in the row before the title. */
  tagNode?: ReactNode
}

/** One row of an overview: what it is about, and the actions for it. Everything else goes to its icon. */
export const SettingsCard = ({
  id,
  statusText,
  tagNode,
  title,
  description,
  size = 50,
  children,
  ...icon
}: SettingsCardProps) => (
  <Row id={id}>
    <RowIcon {...icon} size={size} />
    <WrapCardText>
      {(statusText || tagNode) && (
        <InlineTagNodeWrap>
          {statusText && <Tag size="small" label={statusText} />}
          {tagNode}
        </InlineTagNodeWrap>
      )}
      <CardTexts title={title} description={description}>
        {children}
      </CardTexts>
    </WrapCardText>
  </Row>
)

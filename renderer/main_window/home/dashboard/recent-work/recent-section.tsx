import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { NumberedSection } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { ActionListCard } from '#renderer/design-system/lists'
import { LightSmall } from '#renderer/design-system/type'
import { borderRadius, type IconName } from '#shared/theme'

const Frame = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  min-width: 0;
`

const Header = styled(NumberedSection)`
  margin-top: 0;
  padding-bottom: 0;
  border-bottom: 0;
`

const ViewAll = styled(Button)`
  white-space: nowrap;

  /* Beside long names of a narrow window it may take two lines. */
  @media (max-width: 30rem) {
    max-width: 9rem;
    white-space: normal;
  }
`

const Empty = styled(LightSmall)`
  text-wrap: pretty;
`

const Rows = styled(ActionListCard)`
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
`

interface RecentSectionProps<Item> {
  /** Its texts stand under this name. */
  name: 'projects' | 'scheduledTasks' | 'history'
  icon: IconName
  /** The page with all of them. */
  to: string
  /** Undefined as long as they aren't known. */
  items: readonly Item[] | undefined
  /** After the words that nothing is there yet. */
  emptyAction?: ReactNode
  /** Between the heading and the rows. */
  status?: ReactNode
  renderItem(item: Item): ReactNode
}

/** The newest of something that people come back to. */
export const RecentSection = <Item,>({
  name,
  icon,
  to,
  items,
  emptyAction,
  status,
  renderItem,
}: RecentSectionProps<Item>) => {
  const { t } = useTranslation()
  const id = useId()
  const text = (key: string) => t(`common:workspace.${name}.${key}`)
  return (
    <Frame aria-labelledby={id}>
      <Header
        title={text('title')}
        scrollId={id}
        description={text('description')}
        prefixElement={<Icon name={icon} size={1.5} />}
      >
        <ViewAll $color="secondary" $size="small" to={to}>
          {text('viewAll')}
        </ViewAll>
      </Header>
      {items?.length === 0 && (
        <Empty>
          {text('empty')} {emptyAction}
        </Empty>
      )}
      {items && items.length > 0 && (
        <>
          {status}
          <Rows role="list" aria-labelledby={id}>
            {items.map(renderItem)}
          </Rows>
        </>
      )}
    </Frame>
  )
}

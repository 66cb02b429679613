import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { InputIcon } from '#renderer/controls/macros'
import { InputChip } from '#renderer/design-system/content'
import { Icon } from '#renderer/design-system/icons'
import {
  ActionWrapper,
  Content,
  EmptyContent,
  ListingCard,
  Table,
  TableHeading,
} from '#renderer/design-system/lists'
import { LightSmall, TitleMedium } from '#renderer/design-system/type'
import type { commandTypesDisplay } from '#shared/commands'
import type { IconName } from '#shared/theme'

/** As wide as the cards of macros, above which it stands. */
const Sheet = styled(ListingCard).attrs({ as: 'section' })`
  align-items: stretch;
  gap: 0.25rem;
  width: 100%;
  max-width: none;
  margin: 1rem 0 0;
  padding: 1.25rem;
  border: 1px solid ${({ theme }) => theme.color.border};
`

const Row = styled(ActionWrapper)`
  grid-template-columns: minmax(0, 1fr) minmax(0, 1fr);
  padding-block: 0.5rem;
`

const Head = styled(TableHeading)`
  font-size: 0.875rem;
`

const Phrase = styled(InputChip)`
  white-space: pre-wrap;
`

const Result = styled.span`
  min-width: 0;
  white-space: pre-wrap;
`

export interface SheetProps {
  title: string
  description: string | undefined
  /** Stands alone when there is nothing else. */
  emptyText: string
  isEmpty: boolean
  children: ReactNode
}

/** A card with a heading, or with the news that it is empty. */
export const ListingSheet = ({ title, description, emptyText, isEmpty, children }: SheetProps) => (
  <Sheet>
    {isEmpty ? (
      <EmptyContent>{emptyText}</EmptyContent>
    ) : (
      <>
        <TitleMedium as="h2">{title}</TitleMedium>
        {description && <LightSmall>{description}</LightSmall>}
        {children}
      </>
    )}
  </Sheet>
)

export interface TwoColumnsRow {
  type: keyof typeof commandTypesDisplay
  input: string
  result: ReactNode
  icon: IconName
}

interface TwoColumnsProps extends Omit<SheetProps, 'children'> {
  heads: readonly [when: string, then: string]
  rows: readonly TwoColumnsRow[]
}

/** What somebody does on the left, what follows on the right. */
export const TwoColumns = ({ heads, rows, ...sheet }: TwoColumnsProps) => {
  const { t } = useTranslation()
  return (
    <ListingSheet {...sheet}>
      <Table>
        <thead>
          <Row>
            {heads.map((head) => (
              <Content key={head} as="th">
                <Head as="span">{head}</Head>
              </Content>
            ))}
          </Row>
        </thead>
        <tbody>
          {rows.map(({ type, input, result, icon }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two rows may be the same
            <Row key={index}>
              <Content>
                <InputIcon type={type} size={28} />
                <Phrase $onSheet>{input}</Phrase>
              </Content>
              <Content>
                <Result>{result}</Result>
                <Icon name={icon} size={22} ariaLabel={t('common:profileTables.steps')} />
              </Content>
            </Row>
          ))}
        </tbody>
      </Table>
    </ListingSheet>
  )
}

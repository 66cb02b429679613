import { useState } from 'react'
import { styled } from 'styled-components'
import { CardTitleCentered } from '#renderer/design-system/content'
import { Icon } from '#renderer/design-system/icons'
import {
  ActionList,
  ActionListCard,
  ActionListRow,
  ActionListRowBody,
  ActionWrapper,
  ColumnList,
  Content,
  EmptyContent,
  List,
  ListingCard,
  MacroWrap,
  MixinAdjacentRowDivider,
  MixinPositionalRowDivider,
  Pager,
  RowActions,
  RowCheckbox,
  RowIcon,
  RowMain,
  RowMetaLine,
  RowText,
  RowTitle,
  RowTitleLine,
  Table,
  TableHeading,
} from '#renderer/design-system/lists'
import { TinyIconButton, TinyLabel, TinyValue } from '#renderer/design-system/tiny'
import { BodySmall, LabelSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Column = styled.div`
  width: 32rem;
`

const Coloured = styled(Column)`
  padding: 1rem;
  border-radius: 0.75rem;
  background: #12557a;
  color: #fff;
`

const onClick = () => {}

const useItems = () => {
  const { topics, name, action, longAction, sentence } = useSampleTexts()
  const edit = { icon: 'edit', label: action, onClick } as const
  const remove = { icon: 'delete', label: name, showTooltip: true, onClick } as const
  return [
    { id: '1', label: topics[0].title, icon: 'fileText', title: sentence, actions: [edit, remove], onClick },
    {
      id: '2',
      label: longAction + longAction,
      icon: 'folder',
      identifier: 'PDF',
      actions: [remove],
      onClick,
    },
    {
      id: '3',
      label: topics[1].title,
      prefixTag: <TinyLabel title={action} variant="diminished_accent" />,
      endIcon: 'externalLink',
      actions: [{ ...edit, showLabel: true }],
    },
    { id: '4', label: topics[2].title, icon: 'fileText', disabled: true, actions: [edit, remove], onClick },
  ] as const
}

export const WithActions = () => {
  const items = useItems()
  const { action } = useSampleTexts()
  const [selectedIds, setSelectedIds] = useState<readonly string[]>(['2'])
  return (
    <Column>
      <ActionList
        items={items}
        selectedIds={selectedIds}
        onSelectionChange={setSelectedIds}
        addLabel={action}
        onAdd={onClick}
      />
    </Column>
  )
}

export const OnColour = () => {
  const items = useItems()
  const { action } = useSampleTexts()
  return (
    <Coloured>
      <ActionList
        items={items.map(({ id, label }) => ({ id, label, onClick }))}
        addLabel={action}
        onAdd={onClick}
        variant="translucent"
        monospaceLabels
      />
    </Coloured>
  )
}

export const Empty = () => {
  const { sentence, action } = useSampleTexts()
  return (
    <>
      <Column>
        <ActionList items={[]} emptyText={sentence} />
      </Column>
      <Column>
        <ActionList items={[]} emptyText={sentence} addLabel={action} onAdd={onClick} addDisabled />
      </Column>
    </>
  )
}

const Row = styled(ActionListRow)`
  ${({ theme }) => MixinPositionalRowDivider(theme)}
`
const RowBody = styled(ActionListRowBody)`
  ${({ theme }) => MixinAdjacentRowDivider(theme)}
`

export const RicherRows = () => {
  const { topics, title, name, action } = useSampleTexts()
  return (
    <Column>
      <ActionListCard>
        <Row>
          <LabelSmall>{title}</LabelSmall>
        </Row>
        {topics.slice(0, 3).map(({ icon, title }, index) => (
          <RowBody key={title}>
            <RowCheckbox aria-label={title} defaultChecked={index === 1} />
            <RowMain>
              <RowIcon name={icon} size={1.25} />
              <RowText>
                <RowTitleLine>
                  <RowTitle>{title}</RowTitle>
                  <TinyLabel title="3" variant="primary" />
                </RowTitleLine>
                <RowMetaLine>
                  <TinyValue title={action} value="30. 12. 2026" icon="calendar" />
                  <TinyValue title={action} value={12} icon="tools" />
                </RowMetaLine>
              </RowText>
            </RowMain>
            <RowActions>
              <TinyIconButton icon="star" label={action} />
              <TinyIconButton icon="delete" label={name} />
            </RowActions>
          </RowBody>
        ))}
      </ActionListCard>
    </Column>
  )
}

export const Tables = () => {
  const { topics, name, title, action, sentence } = useSampleTexts()
  return (
    <>
      <ListingCard>
        <CardTitleCentered as="h3">{title}</CardTitleCentered>
        <Table>
          <thead>
            <ActionWrapper>
              <Content as="th">
                <TableHeading as="span">{name}</TableHeading>
              </Content>
              <Content as="th">
                <TableHeading as="span">{action}</TableHeading>
              </Content>
            </ActionWrapper>
          </thead>
          <tbody>
            {topics.slice(0, 3).map(({ icon, title }) => (
              <ActionWrapper key={title}>
                <Content>
                  <Icon name="voiceControl" size={1.5} />
                  {title}
                </Content>
                <Content>
                  {action}
                  <Icon name={icon} size={1.5} />
                </Content>
              </ActionWrapper>
            ))}
          </tbody>
        </Table>
      </ListingCard>
      <ListingCard>
        <EmptyContent>{sentence}</EmptyContent>
      </ListingCard>
    </>
  )
}

export const SimpleLists = () => {
  const { topics } = useSampleTexts()
  return Object.entries({ List, ColumnList }).map(([key, Which]) => (
    <MacroWrap key={key}>
      <Which>
        {topics.slice(0, 3).map(({ title }) => (
          <BodySmall as="li" key={title}>
            {title}
          </BodySmall>
        ))}
      </Which>
    </MacroWrap>
  ))
}

export const Pages = () => {
  const { name } = useSampleTexts()
  return (
    <>
      <Pager range={name} hasPrevious={false} hasNext onTurn={() => {}} />
      <Pager range={name} hasPrevious hasNext={false} onTurn={() => {}} />
      <Pager range={name} hasPrevious={false} hasNext={false} onTurn={() => {}} />
    </>
  )
}

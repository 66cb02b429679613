import { styled } from 'styled-components'
import { Tag } from '#renderer/design-system/content'
import {
  ActionRow,
  ActionRowBase,
  ButtonRow,
  ButtonRowFlex,
  ExpandableCard,
  ImageActionRow,
  ImageLinkRow,
  InternalLinkRow,
  RowChildrenContainer,
  RowContent,
  RowGroupWrapper,
  RowSheet,
  RowWrapper,
  RowWrapperNoBorder,
} from '#renderer/design-system/rows'
import { LabelSmall, LightXSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const List = styled.div`
  width: 36rem;
`

const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 64"><rect width="96" height="64" rx="8" fill="${color}"/><circle cx="48" cy="32" r="14" fill="#fff"/></svg>`,
  )}`

const onClick = () => {}

export const ActionRows = () => {
  const { topics, longAction, status } = useSampleTexts()
  const [first, second, third, fourth] = topics
  return (
    <List>
      <ActionRow
        title={first.title}
        description={first.text}
        onClick={onClick}
        iconSize={24}
        startIcon={first.icon}
      />
      <ActionRow
        title={second.title}
        description={second.text}
        href="#"
        iconSize={24}
        tagNode={<Tag label="3" size="small" pill />}
      />
      <ActionRow title={longAction} onClick={onClick} variant="small" iconSize={16} />
      <ActionRow
        title={third.title}
        description={third.text}
        onClick={onClick}
        disabled
        iconSize={24}
        startIcon={third.icon}
      />
      <ActionRow
        title={fourth.title}
        description={fourth.text}
        onClick={onClick}
        startIcon={fourth.icon}
        borderless
      >
        <Tag label={status} size="small" />
      </ActionRow>
    </List>
  )
}

export const ImageRows = () => {
  const { name, sentence, title } = useSampleTexts()
  const deviceType = {
    deviceTypeId: '1',
    title,
    shortDescription: sentence,
    iconUrl: picture('#12557A'),
    darkModeIconUrl: picture('#7AAFC8'),
  }
  return (
    <List>
      <ImageLinkRow deviceType={deviceType} />
      <ImageLinkRow deviceType={{ ...deviceType, title: name, externalLink: 'https://example.com' }} />
      <ImageActionRow title={name} description={sentence} onClick={onClick} disabled />
      <ImageActionRow title={name} />
    </List>
  )
}

export const ExpandableCards = () => {
  const { topics, name, sentence, longAction } = useSampleTexts()
  const [first, second, third] = topics
  return (
    <List>
      <ExpandableCard title={first.title} description={first.text} startIcon={first.icon}>
        {sentence}
      </ExpandableCard>
      <ExpandableCard title={second.title} description={second.text} startIcon={second.icon} defaultOpen>
        <ActionRow title={name} onClick={onClick} variant="small" iconSize={16} />
        <ActionRow title={longAction} onClick={onClick} variant="small" iconSize={16} borderless />
      </ExpandableCard>
      <ExpandableCard title={third.title} disabled />
    </List>
  )
}

export const Pieces = () => {
  const { name, sentence, action } = useSampleTexts()
  const content = (
    <RowContent>
      <LabelSmall>{name}</LabelSmall>
      <LightXSmall as="span">{sentence}</LightXSmall>
    </RowContent>
  )
  return (
    <List>
      <RowGroupWrapper>
        <RowWrapper>
          {content}
          <RowChildrenContainer>{action}</RowChildrenContainer>
        </RowWrapper>
        <RowWrapperNoBorder>
          <ActionRowBase>{content}</ActionRowBase>
        </RowWrapperNoBorder>
        <InternalLinkRow to="/">{content}</InternalLinkRow>
        <ButtonRowFlex>
          <ButtonRow>{content}</ButtonRow>
          <ButtonRow disabled>{content}</ButtonRow>
        </ButtonRowFlex>
      </RowGroupWrapper>
    </List>
  )
}

export const OnASheet = () => (
  <List>
    <RowSheet>
      {useSampleTexts()
        .topics.slice(0, 3)
        .map(({ title, text }) => (
          <ActionRow key={title} title={title} description={text} onClick={onClick} iconSize={20} />
        ))}
    </RowSheet>
  </List>
)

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
  const { name, sentence, longAction, title } = useSampleTexts()
  return (
    <List>
      <ActionRow
        title={name}
        description={sentence}
        onClick={onClick}
        iconSize={24}
        startIcon="voiceControl"
      />
      <ActionRow
        title={title}
        description={sentence}
        href="#"
        iconSize={24}
        tagNode={<Tag label="3" size="small" pill />}
      />
      <ActionRow title={longAction} onClick={onClick} variant="small" iconSize={16} />
      <ActionRow
        title={name}
        description={sentence}
        onClick={onClick}
        disabled
        iconSize={24}
        startIcon="keyboard"
      />
      <ActionRow title={name} description={sentence} onClick={onClick} startIcon="notes" borderless>
        <Tag label={name} size="small" />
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
  const { name, sentence, title, longAction } = useSampleTexts()
  return (
    <List>
      <ExpandableCard title={name} description={sentence} startIcon="deviceManager">
        {sentence}
      </ExpandableCard>
      <ExpandableCard title={title} description={sentence} startIcon="deviceManager" defaultOpen>
        <ActionRow title={name} onClick={onClick} variant="small" iconSize={16} />
        <ActionRow title={longAction} onClick={onClick} variant="small" iconSize={16} borderless />
      </ExpandableCard>
      <ExpandableCard title={name} disabled />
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

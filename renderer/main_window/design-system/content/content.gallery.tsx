import { styled, useTheme } from 'styled-components'
import {
  CardItem,
  CardSubtitle,
  CardSubtitleCentered,
  CardTitle,
  CardTitleCentered,
  CardTitleContext,
  CenteredContentLayout,
  ContentButton,
  ContentLabelMedium,
  ContentLayout,
  ContentQuickWrap,
  ContentTag,
  ContentText,
  ContentTextButton,
  ContentTextSmall,
  ContentTitle,
  ContentTitleSmall,
  ContentTitleThin,
  ErrorText,
  FieldLabel,
  FieldSetLabel,
  InlineButton,
  InputChip,
  KeyCap,
  MobileOnlyTag,
  PageTitle,
  SecondaryText,
  Tag,
} from '#renderer/design-system/content'
import { StyledTextField } from '#renderer/design-system/fields'
import { Icon } from '#renderer/design-system/icons'
import { useSampleTexts } from '#renderer/testing'

export const Page = () => {
  const { title, name, action, sentence, paragraph } = useSampleTexts()
  return (
    <ContentLayout>
      <PageTitle as="h3">{title}</PageTitle>
      <ContentText>{paragraph}</ContentText>
      <ContentTitle as="h4">{title}</ContentTitle>
      <ContentText>
        {sentence}
        <ContentTextButton href="#">{name}</ContentTextButton>
      </ContentText>
      <ContentTitleSmall as="h5">
        {name}
        <MobileOnlyTag>iOS</MobileOnlyTag>
      </ContentTitleSmall>
      <ContentTextSmall>{sentence}</ContentTextSmall>
      <ContentLabelMedium>{name}</ContentLabelMedium>
      <SecondaryText>{sentence}</SecondaryText>
      <ContentButton>{action}</ContentButton>
      <ContentTitleThin>{title}</ContentTitleThin>
      <ContentQuickWrap>
        <ContentTag>{name}</ContentTag>
        <InlineButton>{action}</InlineButton>
      </ContentQuickWrap>
    </ContentLayout>
  )
}

export const Centered = () => {
  const { title, sentence } = useSampleTexts()
  return (
    <CenteredContentLayout>
      <PageTitle as="h3">{title}</PageTitle>
      <SecondaryText>{sentence}</SecondaryText>
    </CenteredContentLayout>
  )
}

export const CardTexts = () => {
  const { name, title, sentence } = useSampleTexts()
  return (
    <>
      <div>
        <CardTitleContext>{name}</CardTitleContext>
        <CardTitle as="h3" fontWeight={600}>
          {title}
        </CardTitle>
        <CardSubtitle>{sentence}</CardSubtitle>
        <CardItem>{name}</CardItem>
      </div>
      <div>
        <CardTitleCentered as="h3">
          <Icon name="voiceControl" size={1.25} />
          {title}
        </CardTitleCentered>
        <CardSubtitleCentered fontWeight={500}>{sentence}</CardSubtitleCentered>
      </div>
    </>
  )
}

const Fields = styled.fieldset`
  width: 26rem;
  margin: 0;
  padding: 0;
  border: 0;
`

export const Captions = () => {
  const { name, action, title, sentence } = useSampleTexts()
  return (
    <Fields>
      <FieldSetLabel>{title}</FieldSetLabel>
      <FieldLabel htmlFor="first-caption">{name}</FieldLabel>
      <StyledTextField fullWidth id="first-caption" />
      <FieldLabel htmlFor="second-caption">{action}</FieldLabel>
      <StyledTextField fullWidth error id="second-caption" />
      <ErrorText role="alert">{sentence}</ErrorText>
    </Fields>
  )
}

export const Tags = () => {
  const { name, sentence } = useSampleTexts()
  const { accent } = useTheme().color
  return (
    <>
      {(['small', 'medium', 'large'] as const).map((size) => (
        <Tag key={size} label={name} size={size} iconName="virtualApps" />
      ))}
      <Tag label={name} pill upperCase size="small" />
      <Tag label={name} color={accent} tooltip={sentence} size="small" pill />
    </>
  )
}

export const WhatCanBeSaid = () => {
  const { topics, longAction } = useSampleTexts()
  return (
    <>
      <InputChip>{topics[0].title}</InputChip>
      <InputChip $onSheet>{longAction}</InputChip>
      <span>
        <KeyCap>Ctrl</KeyCap> <KeyCap>S</KeyCap>
      </span>
    </>
  )
}

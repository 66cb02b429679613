import { Fragment } from 'react'
import { Button } from '#renderer/design-system/buttons'
import { ContentText, ContentTitleSmall } from '#renderer/design-system/content'
import { HeaderContainer } from '#renderer/design-system/headings'
import { StickyFooter } from '#renderer/design-system/layout'
import {
  ContentWrapper,
  FlexToolbarPageContainer,
  PageBodyLayout,
  PageContainer,
  TexturedBackground,
  ToolbarPageContainer,
} from '#renderer/design-system/page'
import { DisplaySmall, LabelSmall } from '#renderer/design-system/type'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

const Header = () => (
  <HeaderContainer style={{ padding: '0.5rem 1rem' }}>
    <LabelSmall>{useSampleTexts().name}</LabelSmall>
  </HeaderContainer>
)

const Page = () => {
  const { topics, title, paragraph, action } = useSampleTexts()
  return (
    <ContentWrapper>
      <DisplaySmall as="h3">{title}</DisplaySmall>
      {topics.map(({ title, text }) => (
        <Fragment key={title}>
          <ContentTitleSmall as="h4">{title}</ContentTitleSmall>
          <ContentText>
            {text} {paragraph}
          </ContentText>
        </Fragment>
      ))}
      <StickyFooter>
        <Button $size="small">{action}</Button>
      </StickyFooter>
    </ContentWrapper>
  )
}

export const WithAHeader = () => (
  <SmallWindow>
    <PageBodyLayout headerContent={<Header />}>
      <ToolbarPageContainer>
        <Page />
      </ToolbarPageContainer>
    </PageBodyLayout>
  </SmallWindow>
)

export const WithTheWayBack = () => {
  const { title, action } = useSampleTexts()
  return (
    <SmallWindow>
      <PageBodyLayout>
        <PageContainer title={title} items={[{ title: action, icon: 'save' }]}>
          <Page />
        </PageContainer>
      </PageBodyLayout>
    </SmallWindow>
  )
}

export const Textured = () => (
  <SmallWindow>
    <PageBodyLayout>
      <FlexToolbarPageContainer>
        <TexturedBackground>
          <Page />
        </TexturedBackground>
      </FlexToolbarPageContainer>
    </PageBodyLayout>
  </SmallWindow>
)

import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { HeaderContainer } from '#renderer/design-system/headings'
import { StickyFooter } from '#renderer/design-system/layout'
import {
  BodyLayout,
  ContentWrapper,
  FlexToolbarPageContainer,
  PageBodyLayout,
  PageContainer,
  TexturedBackground,
  ToolbarPageContainer,
} from '#renderer/design-system/page'
import { BodyMedium, DisplaySmall, LabelSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

/** A small window within the page: whatever fills a window, or is fixed to it, stays in here. */
const Window = styled.div`
  width: 100%;
  height: 20rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  overflow: hidden;
  transform: scale(1);

  & > ${BodyLayout} {
    height: 100%;
  }
`

const Header = () => (
  <HeaderContainer style={{ padding: '0.5rem 1rem' }}>
    <LabelSmall>{useSampleTexts().name}</LabelSmall>
  </HeaderContainer>
)

const Page = () => {
  const { title, paragraph, action } = useSampleTexts()
  return (
    <ContentWrapper>
      <DisplaySmall as="h3">{title}</DisplaySmall>
      <BodyMedium>{paragraph.repeat(8)}</BodyMedium>
      <StickyFooter>
        <Button $size="small">{action}</Button>
      </StickyFooter>
    </ContentWrapper>
  )
}

export const WithAHeader = () => (
  <Window>
    <PageBodyLayout headerContent={<Header />}>
      <ToolbarPageContainer>
        <Page />
      </ToolbarPageContainer>
    </PageBodyLayout>
  </Window>
)

export const WithTheWayBack = () => {
  const { title, action } = useSampleTexts()
  return (
    <Window>
      <PageBodyLayout>
        <PageContainer title={title} items={[{ title: action, icon: 'save' }]}>
          <Page />
        </PageContainer>
      </PageBodyLayout>
    </Window>
  )
}

export const Textured = () => (
  <Window>
    <PageBodyLayout>
      <FlexToolbarPageContainer>
        <TexturedBackground>
          <Page />
        </TexturedBackground>
      </FlexToolbarPageContainer>
    </PageBodyLayout>
  </Window>
)

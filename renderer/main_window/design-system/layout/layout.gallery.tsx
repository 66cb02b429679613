import { type ReactNode, useState } from 'react'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import {
  BorderedContentCard,
  CenteredColumnPage,
  CenterRowWrapper,
  Column,
  CommonRowWrapper,
  ContentView,
  ContextRow,
  FlexEndRow,
  FlexPageContent,
  InteractionBlocker,
  MenuRow,
  Row,
  Section,
  SpaceBetweenWrapper,
  StickyFooter,
  StickyFooterStretch,
  SubSectionContent,
  SubSectionContentStack,
  SubSectionDialogContent,
  WrapRow,
} from '#renderer/design-system/layout'
import { BodyMedium, DisplaySmall, LightXSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const all = {
  Row,
  CommonRowWrapper,
  WrapRow,
  MenuRow,
  ContextRow,
  FlexEndRow,
  CenterRowWrapper,
  SpaceBetweenWrapper,
  Column,
  Section,
  ContentView,
  FlexPageContent,
  SubSectionContent,
  SubSectionContentStack,
  SubSectionDialogContent,
  CenteredColumnPage,
}

export const RowsAndColumns = () => {
  const { name, action } = useSampleTexts()
  return Object.entries(all).map(([title, Layout]) => (
    <Area key={title} title={title}>
      <Layout>
        <Button $color="context">{name}</Button>
        <Button $color="context">{action}</Button>
      </Layout>
    </Area>
  ))
}

/** Shows how far a layout reaches. */
const Outline = styled.div`
  display: flex;
  margin-top: 0.375rem;
  border-radius: 0.25rem;
  outline: 1px dashed ${({ theme }) => theme.color.accent};
`

const Area = ({ title, children }: { title: string; children: ReactNode }) => (
  <div style={{ flex: '1 1 26rem', minWidth: 0 }}>
    <LightXSmall>{title}</LightXSmall>
    <Outline>{children}</Outline>
  </div>
)

export const Card = () => {
  const { title, sentence } = useSampleTexts()
  return (
    <BorderedContentCard>
      <DisplaySmall as="h3">{title}</DisplaySmall>
      <BodyMedium>{sentence}</BodyMedium>
    </BorderedContentCard>
  )
}

export const StickyFooters = () => {
  const { paragraph, action } = useSampleTexts()
  return [StickyFooterStretch, StickyFooter].map((Footer, index) => (
    <section
      key={index ? 'centred' : 'at the end'}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by key
      tabIndex={0}
      aria-label={`${index + 1}`}
      style={{ flex: '1 1 26rem', height: '14rem', overflow: 'auto' }}
    >
      <BodyMedium>{paragraph.repeat(5)}</BodyMedium>
      <Footer contentPosition={index ? 'center' : undefined}>
        <Button $size="small">{action}</Button>
      </Footer>
    </section>
  ))
}

export const Blocked = () => {
  const { action, name } = useSampleTexts()
  const [disabled, setDisabled] = useState(true)
  return (
    <Column>
      <Button $color="secondary" onClick={() => setDisabled(!disabled)}>
        {name}
      </Button>
      <InteractionBlocker disabled={disabled}>
        <Button>{action}</Button>
      </InteractionBlocker>
    </Column>
  )
}

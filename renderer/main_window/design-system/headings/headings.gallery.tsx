import { styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { Tag } from '#renderer/design-system/content'
import {
  BreadcrumbBar,
  ButtonContainer,
  HeaderContainer,
  HeaderSectionWrap,
  HeaderWrap,
  HomeLink,
  NumberedSection,
  profileHeader,
  Section,
} from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { BodyMedium, DisplaySmall, LabelSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Wide = styled.div`
  width: 100%;
`

export const OfPages = () => {
  const { title, sentence, action, name } = useSampleTexts()
  return (
    <>
      <Wide>
        <BreadcrumbBar
          title={title}
          prefix={name}
          tag="Beta"
          description={sentence}
          items={[
            { href: '/', label: name },
            { href: '/', label: title },
          ]}
        >
          <Button $color="secondary" $size="small">
            {action}
          </Button>
          <Button $size="small">{name}</Button>
        </BreadcrumbBar>
      </Wide>
      <Wide>
        <BreadcrumbBar title={title} />
      </Wide>
    </>
  )
}

export const OfSections = () => {
  const { title, sentence, action, name } = useSampleTexts()
  const button = (
    <Button $color="secondary" $size="small">
      {action}
    </Button>
  )
  return (
    <Wide>
      <NumberedSection as="h3" title={title} description={sentence}>
        {button}
      </NumberedSection>
      <NumberedSection as="h3" title={name} prefixElement={<Icon name="history" size={24} />} $sticky />
      <NumberedSection as="h3" title={title} description={sentence} number={2} />
      <NumberedSection as="h3" title={title} description={sentence} complete />
      <NumberedSection as="h3" title={name} variant="small">
        {button}
      </NumberedSection>
    </Wide>
  )
}

export const OfPartsOfPages = () => {
  const { title, sentence, action, paragraph, name } = useSampleTexts()
  return (
    <Wide>
      <Section title={title} description={sentence} end={<EasyButton>{action}</EasyButton>}>
        <BodyMedium>{paragraph}</BodyMedium>
      </Section>
      <Section title={name}>
        <BodyMedium>{paragraph}</BodyMedium>
      </Section>
    </Wide>
  )
}

export const Containers = () => {
  const { name, action, title } = useSampleTexts()
  const { ContentHeaderWrap, FeaturesWrap, FlexColumn, TitleWrap, HeaderWrap: ProfileRow } = profileHeader
  return (
    <Wide>
      <HeaderContainer as="div">
        <HomeLink to="/">{name}</HomeLink>
        <ButtonContainer>
          <LabelSmall>{action}</LabelSmall>
          <LabelSmall>{name}</LabelSmall>
        </ButtonContainer>
      </HeaderContainer>
      <HeaderWrap>
        <HeaderSectionWrap>
          <Icon name="user" size={1.5} />
          <BodyMedium>somebody.with.a.long.name@example.com</BodyMedium>
        </HeaderSectionWrap>
        <HeaderSectionWrap>
          <Button $color="secondary" $size="small">
            {action}
          </Button>
        </HeaderSectionWrap>
      </HeaderWrap>
      <ContentHeaderWrap>
        <FlexColumn>
          <ProfileRow>
            <TitleWrap>
              <DisplaySmall as="h3">{title}</DisplaySmall>
            </TitleWrap>
          </ProfileRow>
          <FeaturesWrap>
            <Tag label={name} size="small" />
            <Tag label={action} size="small" />
          </FeaturesWrap>
        </FlexColumn>
        <Button $color="context">{action}</Button>
      </ContentHeaderWrap>
    </Wide>
  )
}

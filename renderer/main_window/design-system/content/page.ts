import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Button } from '../buttons/index.ts'
import {
  BodyMedium,
  DisplayLarge,
  LabelMedium,
  TextSize90,
  TextSize300,
  TitleMedium,
  TitleSmall,
} from '../type/index.ts'

/** The column of an ordinary page. */
export const ContentLayout = styled.div`
  display: flex;
  flex-direction: column;
  width: 100%;
  max-width: 1000px;
  margin-inline: auto;
  padding: 3rem 2rem;
`

export const CenteredContentLayout = styled(ContentLayout)`
  flex: 1;
  align-items: center;
  justify-content: center;
  text-align: center;
`

export const ContentQuickWrap = styled.div`
  display: flex;
  flex-flow: column wrap;
  margin-block: 2rem;
`

export const PageTitle = styled(DisplayLarge).attrs(({ as = 'h1' }) => ({ as }))`
  margin-block: 0.5rem;
`

export const ContentLabelMedium = styled(LabelMedium)`
  display: block;
  margin-block: 1rem 0.5rem;
`

export const ContentTitle = styled(TitleMedium).attrs(({ as = 'h2' }) => ({ as }))`
  margin-block: 2rem 0.5rem;
`

export const ContentTitleSmall = styled(TitleSmall).attrs(({ as = 'h3' }) => ({ as }))`
  margin-block: 1rem 0.5rem;
`

export const ContentTitleThin = styled(TitleSmall)`
  margin-bottom: 1rem;
  font-weight: 300;
`

export const ContentText = styled(BodyMedium)`
  margin-bottom: 0.5rem;
`

export const ContentTextSmall = styled(ContentText)``

export const SecondaryText = styled(BodyMedium).attrs(({ as = 'span' }) => ({ as }))`
  color: ${({ theme }) => theme.color.textBody};
`

export const ContentButton = styled(Button)`
  margin-block: 2rem;
`

export const ContentTextButton = styled(Button).attrs({ $color: 'text' })`
  margin-inline-start: 0.5rem;
`

export const InlineButton = styled(Button).attrs({ $color: 'text' })`
  color: ${({ theme }) => theme.color.text};
  font-weight: 700;
  ${TextSize300}

  &:hover {
    color: ${({ theme }) => theme.color.link};
  }
`

/** A label that stands as a block of its own. The chip with an icon and a tooltip is \`Tag\`. */
export const ContentTag = styled.p`
  width: fit-content;
  margin: 0.5rem 0;
  padding: 0.5rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  font-weight: 700;
  line-height: 1.25;
  text-transform: uppercase;
`

/** Marks an item that exists only in the mobile application. */
export const MobileOnlyTag = styled(ContentTag).attrs({ as: 'span' })`
  display: inline-block;
  margin: 0 0 0 5px;
  ${TextSize90}
  white-space: nowrap;
`

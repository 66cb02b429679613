import { styled } from 'styled-components'
import * as looks from './looks.ts'

/*
 * A look says nothing about the document's structure: give the heading level, legend or list item with
 * `as`. Without it, sentences are paragraphs and labels run along in their line.
 */

export const DisplayLarge = styled.p`
  margin: 0;
  ${looks.MixinTypographyDisplayLarge}
`
export const DisplayMedium = styled.p`
  margin: 0;
  ${looks.MixinTypographyDisplayMedium}
`
export const CenterDisplayMedium = styled(DisplayMedium)`
  text-align: center;
`
export const DisplaySmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyDisplaySmall}
`
export const DisplayXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyDisplayXSmall}
`
export const DisplayXXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyDisplayXXSmall}
`

export const TitleLarge = styled.p`
  margin: 0;
  ${looks.MixinTypographyTitleLarge}
`
export const TitleMedium = styled.p`
  margin: 0;
  ${looks.MixinTypographyTitleMedium}
`
export const TitleSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyTitleSmall}
`
export const TitleXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyTitleXSmall}
`
export const TitleXXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyTitleXXSmall}
`

export const BodyXLarge = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodyXLarge}
`
export const BodyLarge = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodyLarge}
`
export const BodyMedium = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodyMedium}
`
export const BodySmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodySmall}
`
export const BodyXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodyXSmall}
`
export const BodyXXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyBodyXXSmall}
`

export const LabelXLarge = styled.span`
  ${looks.MixinTypographyLabelXLarge}
`
export const LabelLarge = styled.span`
  ${looks.MixinTypographyLabelLarge}
`
export const LabelMedium = styled.span`
  ${looks.MixinTypographyLabelMedium}
`
export const LabelSmall = styled.span`
  ${looks.MixinTypographyLabelSmall}
`
export const LabelXSmall = styled.span`
  ${looks.MixinTypographyLabelXSmall}
`

export const LightMedium = styled.p`
  margin: 0;
  ${looks.MixinTypographyLightMedium}
`
export const LightSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyLightSmall}
`
export const LightXSmall = styled.p`
  margin: 0;
  ${looks.MixinTypographyLightXSmall}
`
export const LightSubtitle = styled.p`
  margin: 0;
  ${looks.MixinTypographyLightSubtitle}
`

export const SubtitleText = styled.p`
  margin: 0;
  ${looks.MixinTypographySubtitleText}
`

export const CommandText = styled.span`
  ${looks.MixinTypographyCommandText}
`

export const ChipSmall = styled.span`
  ${looks.MixinTypographyChipSmall}
`

export const PanelActionLabel = styled.span`
  ${looks.MixinTypographyPanelActionLabel}
`
export const PanelActionDescription = styled.span`
  ${looks.MixinTypographyPanelActionDescription}
`

import { css } from 'styled-components'

/** Size in rem, line height as a factor, weight. */
const look = (size: number, lineHeight: number, weight: number) => css`
  font-size: ${size}rem;
  font-weight: ${weight};
  line-height: ${lineHeight};
`

/** Large letters stand a little closer, their words don't, and lines break evenly. */
const heading = (size: number, lineHeight: number) => css`
  ${look(size, lineHeight, 600)}
  letter-spacing: -0.01em;
  word-spacing: 0.05em;
  text-wrap: balance;
`

/** Quiet by its colour: thin strokes would be hard to read at these sizes. */
const light = (size: number, lineHeight: number) => css`
  ${look(size, lineHeight, 400)}
  color: ${({ theme }) => theme.color.textBodyLight};
`

export const MixinTypographyDisplayLarge = heading(2, 1.2)
export const MixinTypographyDisplayMedium = heading(1.75, 1.25)
export const MixinTypographyDisplaySmall = heading(1.5, 1.3)
export const MixinTypographyDisplayXSmall = heading(1.375, 1.35)
export const MixinTypographyDisplayXXSmall = heading(1.25, 1.4)

export const MixinTypographyTitleLarge = heading(1.25, 1.4)
export const MixinTypographyTitleMedium = heading(1.125, 1.4)
export const MixinTypographyTitleSmall = heading(1, 1.5)
export const MixinTypographyTitleXSmall = look(0.875, 1.45, 600)
export const MixinTypographyTitleXXSmall = look(0.8125, 1.45, 600)

export const MixinTypographyBodyXLarge = look(1.25, 1.6, 400)
export const MixinTypographyBodyLarge = look(1.125, 1.6, 400)
export const MixinTypographyBodyMedium = look(1, 1.5, 400)
export const MixinTypographyBodySmall = look(0.875, 1.5, 400)
export const MixinTypographyBodyXSmall = look(0.8125, 1.5, 400)
export const MixinTypographyBodyXXSmall = look(0.75, 1.5, 400)

export const MixinTypographyLabelXLarge = look(1.25, 1.4, 500)
export const MixinTypographyLabelLarge = look(1.125, 1.4, 500)
export const MixinTypographyLabelMedium = look(1, 1.5, 500)
export const MixinTypographyLabelSmall = look(0.875, 1.45, 500)
export const MixinTypographyLabelXSmall = look(0.75, 1.5, 500)

export const MixinTypographyLightMedium = light(1, 1.5)
export const MixinTypographyLightSmall = light(0.875, 1.5)
export const MixinTypographyLightXSmall = light(0.75, 1.5)
export const MixinTypographyLightSubtitle = light(1.125, 1.5)

export const MixinTypographySubtitleText = css`
  ${look(1.125, 1.5, 400)}
  color: ${({ theme }) => theme.color.textBody};
`
/** What is said to the computer. */
export const MixinTypographyCommandText = css`
  ${look(1, 1.5, 500)}
  color: ${({ theme }) => theme.color.secondary};
`
export const MixinTypographyChipSmall = look(0.75, 1.35, 500)
export const MixinTypographyPanelActionLabel = look(0.875, 1.35, 500)
export const MixinTypographyPanelActionDescription = css`
  ${look(0.75, 1.4, 400)}
  color: ${({ theme }) => theme.color.textBody};
`

/** One line that ends in "…" where the room ends. */
export const MixinTruncate = css`
  overflow: hidden;
  text-overflow: ellipsis;
  white-space: nowrap;
`

/** So many lines at most, of which the last ends in "…". */
export const MixinLines = (count: number) => css`
  display: -webkit-box;
  -webkit-box-orient: vertical;
  -webkit-line-clamp: ${count};
  overflow: hidden;
`

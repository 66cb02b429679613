import { styled } from 'styled-components'
import { BodyMedium, LabelSmall, TitleLarge } from '../type/index.ts'

interface Weight {
  fontWeight?: number
}

/** The weight is for the look; no element knows it as an attribute. */
const ownProps = { shouldForwardProp: (name: string) => name !== 'fontWeight' }

export const CardTitle = styled(TitleLarge).withConfig(ownProps)<Weight>`
  font-weight: ${({ fontWeight = 400 }) => fontWeight};
  text-transform: capitalize;
`

export const CardTitleCentered = styled(CardTitle)`
  display: flex;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  text-align: center;
`

export const CardSubtitle = styled(BodyMedium).withConfig(ownProps)<Weight>`
  font-weight: ${({ fontWeight = 400 }) => fontWeight};
`

export const CardSubtitleCentered = styled(CardSubtitle)`
  text-align: center;
`

/** Says above a card's title where it belongs. */
export const CardTitleContext = styled(LabelSmall)`
  color: ${({ theme }) => theme.color.text};
`

/** One line of facts in a card. */
export const CardItem = styled(LabelSmall)`
  display: block;
  margin-bottom: 0.875rem;
  color: ${({ theme }) => theme.color.textBody};
`

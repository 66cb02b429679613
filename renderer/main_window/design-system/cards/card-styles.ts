import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { CardItem } from '../content/index.ts'
import { ChipSmall } from '../type/index.ts'

const line = css`1px solid ${({ theme }) => theme.color.border}`

export const CardBorder = styled.div`
  border: ${line};
  border-radius: ${borderRadius.md};
`

/** A status chip may sit on its top edge. */
export const CardSmall = styled(CardBorder)`
  position: relative;
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  width: 16rem;
  max-width: 100%;
  min-height: 12rem;
  padding: 1rem;
  background: ${({ theme }) => theme.color.card};
  overflow-wrap: break-word;
`

export const CardMedium = styled(CardBorder)`
  width: 24.625rem;
  max-width: 100%;
  padding: 1rem;
  background: ${({ theme }) => theme.color.background};
`

export const CardLarge = styled(CardBorder)`
  width: 100%;
  padding: 1.5rem;
  background: ${({ theme }) => theme.color.background};
`

/** A line parts each row of a stack from the next. */
const stackRow = css`
  display: flex;
  gap: 0.5rem;

  &:not(:last-child) {
    border-bottom: ${line};
  }
`

export const CardStackWrap = styled.div`
  ${stackRow}
  padding-block: 1rem;

  & > svg {
    margin-top: 1rem;
  }
`

export const SimpleCardStackWrap = styled.div`
  ${stackRow}
  padding-block: 0.5rem;
`

/** Around the large icon on top of a card. */
export const IconWrap = styled.div`
  display: flex;
  align-items: center;
  justify-content: center;
  min-height: 10rem;
`

export const CardMediaHeader = styled.div`
  width: 100%;
  border-bottom: ${line};
  background: ${({ theme }) => theme.color.accentCard};
`

export const WrapCardText = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  gap: 0.5rem;
  min-width: 0;
`

export const InlineTagNodeWrap = styled.span`
  display: inline-flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

export const CardFooterStack = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

/** Stands at the bottom of the card, however little is above. */
export const ButtonWrap = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  margin-top: auto;

  & > * {
    width: 100%;
  }
`

export const ButtonRow = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

export const ButtonRowCenter = styled(ButtonRow)`
  justify-content: center;
  margin: 1rem 0 2rem;
`

export const CardFeedbackActionRow = styled(ButtonRow)`
  width: 100%;

  & > :last-child {
    margin-inline-start: auto;
  }
`

export const ProfileTitleWrap = styled.div`
  margin-bottom: 0.5rem;
`

export const StatusChip = styled(ChipSmall)`
  position: absolute;
  top: -0.8rem;
  left: 50%;
  max-width: calc(100% - 1rem);
  padding: 0.1875rem 0.625rem;
  border: ${line};
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  overflow: hidden;
  text-overflow: ellipsis;
  white-space: nowrap;
  transform: translateX(-50%);
`

export const FeaturesWrap = styled.ul`
  display: grid;
  grid-template-columns: repeat(2, minmax(0, 1fr));
  column-gap: 1.5rem;
  margin: 0.75rem 0 0;
  padding-inline-start: 1.25rem;
`

export const FeatureItem = styled(CardItem).attrs({ as: 'li' })`
  display: list-item;
`

export const FeatureCard = styled.div<{ $accent: string }>`
  width: 100%;
  max-width: 1200px;
  padding: 1rem 1.25rem;
  border: ${line};
  border-inline-start: 3px solid ${({ $accent }) => $accent};
  border-radius: ${borderRadius.sm} ${borderRadius.md} ${borderRadius.md} ${borderRadius.sm};
  background: ${({ theme }) => theme.color.card};
`

import { styled } from 'styled-components'
import { ContentLayout } from '../content/index.ts'

export const FlexColumn = styled.div`
  display: flex;
  flex-direction: column;
`

export const HeaderWrap = styled.div`
  display: flex;
  width: 100%;
  max-width: 50rem;
`

export const FeaturesWrap = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 2rem;
`

export const TitleWrap = styled.div`
  display: inline-block;
`

export const ContentHeaderWrap = styled(ContentLayout)`
  flex-flow: row wrap;
  align-items: center;
  justify-content: space-between;
  gap: 1rem;
  max-width: none;
`

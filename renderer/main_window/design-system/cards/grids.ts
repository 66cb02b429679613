import { css, styled } from 'styled-components'

/** As many columns as there is room for; a row narrower than one column holds a single one. */
const columns = (width: string, max: string) => css`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(${width}, 100%), ${max}));
  gap: 1rem;
`

export const CardSmallGrid = styled.div<{ $minWidth?: string }>`
  ${({ $minWidth = '16rem' }) => columns($minWidth, '1fr')}
  width: 100%;

  & > * {
    width: 100%;
    height: 100%;
  }
`

export const CardMediumGrid = styled.div`
  ${columns('400px', '1fr')}
  justify-items: center;
  margin: 1rem 2rem;
`

export const Grid = styled.div`
  ${columns('16rem', '16rem')}
  justify-content: start;
`

export const CardStackLayout = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  padding-inline-start: 2rem;
`

export const CardStretchLayout = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 1rem;

  & > * {
    flex-grow: 1;
  }
`

export const BannerWrapper = styled.div`
  display: flex;
  justify-content: center;
  margin: 1rem;
`

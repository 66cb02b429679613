import { css, styled } from 'styled-components'

const column = css`
  display: flex;
  flex-direction: column;
`

const wrappingRow = css`
  display: flex;
  flex-wrap: wrap;
`

/** One readable column in the middle of a page. */
const readableColumn = css`
  ${column}
  width: 100%;
  max-width: 48.4375rem;
  margin-inline: auto;
  padding-inline: 1rem;
`

export const Row = styled.div`
  ${wrappingRow}
  justify-content: center;
  gap: 1rem;
  width: 100%;
`

export const CommonRowWrapper = styled.div`
  ${wrappingRow}
  gap: 1rem;
`

export const WrapRow = styled.div`
  ${wrappingRow}
  align-items: center;
  justify-content: center;
  gap: 0.25rem;
`

export const MenuRow = styled.div`
  ${wrappingRow}
  align-items: center;
  justify-content: center;
`

export const ContextRow = styled.div`
  ${wrappingRow}
  align-items: center;
  gap: 0.5rem;
  min-width: 0;
  padding: 0.375rem 0.25rem;
`

export const FlexEndRow = styled.div`
  display: flex;
  align-items: center;
  justify-content: flex-end;
  gap: 0.5rem;
  width: 100%;
`

export const CenterRowWrapper = styled.div`
  display: flex;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;

  @media (prefers-reduced-motion: no-preference) {
    & > * {
      transition: all 0.2s ease-in-out;
    }
  }
`

/** One at each end, such as back and on. */
export const SpaceBetweenWrapper = styled.div`
  display: flex;
  flex-grow: 1;
  align-items: flex-end;
  justify-content: space-between;
  gap: 1rem;
  margin-block: 1rem;
`

export const Column = styled.div`
  ${column}
  align-items: flex-start;
  gap: 0.5rem;
`

export const Section = styled.div`
  ${column}
  gap: 0.25rem;
  width: 100%;
`

/** Fills its parent; what it holds may grow narrower than its longest word. */
export const ContentView = styled.div`
  ${column}
  flex: 1;
  align-items: stretch;
  min-width: 0;
  padding-inline: 0.5rem;
`

export const FlexPageContent = styled.div`
  ${column}
  padding-inline: 2rem;
`

export const SubSectionContentStack = styled.div`
  ${readableColumn}
  margin-block: 2rem;
`

export const SubSectionContent = styled(SubSectionContentStack)`
  gap: 2rem;
`

export const SubSectionDialogContent = styled.div`
  ${readableColumn}
  gap: 0.5rem;
  margin-block: 1rem;
`

export const CenteredColumnPage = styled.div`
  ${column}
  flex-grow: 1;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  padding: 4rem 2rem;
`

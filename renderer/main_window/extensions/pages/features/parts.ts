import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'

const frame = css`
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
`

const fixedWidth = css`
  font-family: ui-monospace, 'Cascadia Mono', Menlo, 'Liberation Mono', monospace;
  font-size: 0.8125rem;
`

export const Help = styled.p`
  margin: 0 0 0.625rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
`

export const Paragraph = styled.p`
  margin: 0;
  font-size: 0.875rem;
  line-height: 1.5;
  white-space: pre-line;
`

export const Facts = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.375rem 1rem;
  margin: 0.75rem 0;
`

export const Routes = styled.dl`
  ${frame}
  display: grid;
  grid-template-columns: minmax(7rem, auto) minmax(0, 1fr);
  gap: 0.375rem 1.25rem;
  margin: 0;
  padding: 0.875rem 1rem;
  font-size: 0.8125rem;

  dd {
    margin: 0;
    overflow-wrap: anywhere;
    ${fixedWidth}
  }

  /* Side by side an address would break in the middle of a word. */
  @media (max-width: 600px) {
    grid-template-columns: minmax(0, 1fr);
    gap: 0.125rem;

    dt:not(:first-of-type) {
      margin-top: 0.375rem;
    }
  }
`

export const Steps = styled.ol`
  margin: 0.75rem 0 0;
  padding-inline-start: 1.25rem;
  font-size: 0.875rem;
  line-height: 1.55;

  li + li {
    margin-top: 0.25rem;
  }
`

export const KeyBox = styled.div`
  ${frame}
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
  margin-bottom: 0.5rem;
  padding: 0.5rem 0.5rem 0.5rem 0.875rem;

  code {
    flex: 1 1 12rem;
    overflow-wrap: anywhere;
    ${fixedWidth}
  }
`

export const Example = styled.pre`
  ${frame}
  margin: 0;
  padding: 0.875rem 1rem;
  overflow: auto;
  line-height: 1.6;
  ${fixedWidth}
`

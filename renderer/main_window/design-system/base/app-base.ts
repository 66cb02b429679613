import { css, styled } from 'styled-components'

/** The interface's font, and an outline for every button and link that has no ring of its own. */
export const appBaseStyles = css`
  &,
  & * {
    font-family:
      Archivo, system-ui, -apple-system, BlinkMacSystemFont, 'Segoe UI', Ubuntu, 'Helvetica Neue', Oxygen,
      Cantarell, sans-serif;
  }

  a {
    text-decoration: none;
  }

  a:focus,
  button:focus {
    outline: ${({ theme }) => theme.color.accent} auto 2px;
  }
`

/** Around the whole interface. However high its parts are stacked, what floats above the page covers them. */
export const AppBase = styled.div`
  ${appBaseStyles}
  isolation: isolate;
`

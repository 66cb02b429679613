import { styled } from 'styled-components'

/** Around the whole interface: its font, and an outline for every button and link that has no ring of its own. */
export const AppBase = styled.div`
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

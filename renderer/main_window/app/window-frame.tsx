import { Outlet } from 'react-router'
import { styled } from 'styled-components'
import { TitleBar } from '#renderer/design-system'

const Frame = styled.div`
  display: flex;
  flex-direction: column;
  min-height: 100vh;
`

/** The strip that the window is moved by, and the page below it. */
export const WindowFrame = () => (
  <Frame>
    <TitleBar />
    <Outlet />
  </Frame>
)

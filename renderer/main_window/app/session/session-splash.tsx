import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { SplashScreen, TitleBar } from '#renderer/design-system'

/** The page's own splash stood here a moment ago: fading in anew would flicker. */
const Still = styled(SplashScreen)`
  && {
    animation: none;
  }
`

/** Holds the window from its start until the account can be shown. */
export const SessionSplash = (props: ComponentProps<typeof SplashScreen>) => (
  <>
    <TitleBar />
    <Still {...props} />
  </>
)

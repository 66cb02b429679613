import { styled } from 'styled-components'
import { sendFromRenderer } from '#renderer/messaging'

/** Height in px of the strip that the system's window buttons take, at any zoom. */
const TITLE_BAR_HEIGHT = 32

const Strip = styled.div<{ $height: string }>`
  flex-shrink: 0;
  height: ${({ $height }) => $height};
  min-height: env(titlebar-area-height, ${TITLE_BAR_HEIGHT}px);
  -webkit-app-region: drag;
  app-region: drag;
`

/** What the window is moved by on pages without a toolbar. */
export const TitleBar = ({ height = `${TITLE_BAR_HEIGHT}px` }: { height?: string }) => (
  <Strip $height={height} onDoubleClick={() => sendFromRenderer('shell-title-bar-double-click')} />
)

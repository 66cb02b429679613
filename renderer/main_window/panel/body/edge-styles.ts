import { css } from 'styled-components'
import type { PanelPosition } from '#shared/settings'
import { borderRadius } from '#shared/theme'

const { card: free, panelEdge: edge } = borderRadius

/** Towards the middle of the screen it is rounded, and on the edge of the screen it has no border. */
const MixinPanelRight = css`
  margin-left: auto;
  border-right: 0;
  border-radius: ${free} 0 0 ${free};
  overflow: hidden auto;
`

const MixinPanelLeft = css`
  margin-right: auto;
  border-left: 0;
  border-radius: ${edge} ${free} ${free} ${edge};
  overflow: hidden auto;
`

const MixinPanelTop = css`
  margin-bottom: auto;
  border-top: 0;
  border-radius: ${edge} ${edge} ${free} ${free};
  overflow: auto hidden;
`

const MixinPanelBottom = css`
  margin-top: auto;
  border-bottom: 0;
  border-radius: ${free} ${free} ${edge} ${edge};
  overflow: auto hidden;
`

const openStyles = {
  right: MixinPanelRight,
  left: MixinPanelLeft,
  top: MixinPanelTop,
  bottom: MixinPanelBottom,
} satisfies Record<PanelPosition, unknown>

/** How the open panel sits against its edge of the screen. */
export const openEdge = css`
  ${({ theme }) => openStyles[theme.panelPosition]}
`

import type { Ref } from 'react'
import { BackgroundContentBadge } from '../background-content/index.ts'
import { PanelInputShell } from '../composer/index.ts'
import { KeyboardErrorBadge } from './keyboard-error-badge.tsx'
import { MissingModuleNotice } from './missing-module-notice.tsx'
import { PanelCollapseButton } from './panel-collapse-button.tsx'
import { PanelContainer } from './panel-container.tsx'
import { PanelHeader } from './panel-header.tsx'

/** The open panel, from top to bottom. */
export const PanelBody = ({ panelRef }: { panelRef: Ref<HTMLButtonElement> }) => (
  <PanelContainer>
    <PanelHeader>
      <KeyboardErrorBadge />
      <PanelCollapseButton ref={panelRef} />
    </PanelHeader>
    <MissingModuleNotice />
    <BackgroundContentBadge />
    <PanelInputShell />
  </PanelContainer>
)

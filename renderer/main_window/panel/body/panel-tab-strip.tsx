import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { useTheme } from 'styled-components'
import { PanelTabs } from '#renderer/design-system/navigation'
import type { IconName } from '#shared/theme'
import { AutomateTab } from '../automate-tab/index.ts'
import { PanelAppControlsList } from '../control-tab/index.ts'
import { CreateTab } from '../create-tab/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

interface PanelTab {
  readonly title: string
  readonly icon: IconName
  readonly Content: ComponentType
}

/** In the order of the store's `activeTabIndex`. Who brings another one adds a line. */
const panelTabs: readonly PanelTab[] = [
  { title: 'common:control', icon: 'command', Content: PanelAppControlsList },
  { title: 'common:create', icon: 'sparkles', Content: CreateTab },
  { title: 'common:automate', icon: 'ai', Content: AutomateTab },
]

/** What the panel offers besides its field. The open tab closes when it is pressed again. */
export const PanelTabStrip = () => {
  const { t } = useTranslation()
  const { color } = useTheme()
  const activeTabIndex = useDesktopPanelStore((state) => state.activeTabIndex)
  const setActiveTabIndex = useDesktopPanelStore((state) => state.setActiveTabIndex)
  return (
    <PanelTabs
      allowDeselect
      value={activeTabIndex}
      onTabChange={(index) => setActiveTabIndex(index as typeof activeTabIndex)}
      inactiveBackgroundColor={color.tint}
      inactiveColor={color.text}
      tabs={panelTabs.map(({ title, icon, Content }) => ({ label: t(title), icon, content: <Content /> }))}
    />
  )
}

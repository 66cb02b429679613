import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { useTheme } from 'styled-components'
import { PanelTabs } from '#renderer/design-system/navigation'
import { PANEL_TABS, type PanelTab } from '#renderer/modes'
import { AutomateTab } from '../automate-tab/index.ts'
import { PanelAppControlsList } from '../control-tab/index.ts'
import { CreateTab } from '../create-tab/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** What each tab shows. */
const contents: Readonly<Record<PanelTab, ComponentType>> = {
  control: PanelAppControlsList,
  create: CreateTab,
  automate: AutomateTab,
}

/** What the panel offers besides its field. The open tab closes when it is pressed again. */
export const PanelTabStrip = () => {
  const { t } = useTranslation()
  const { color } = useTheme()
  const activeTab = useDesktopPanelStore((state) => state.activeTab)
  const setActiveTab = useDesktopPanelStore((state) => state.setActiveTab)
  const tabs = PANEL_TABS.map(({ id, titleKey, icon }) => {
    const Content = contents[id]
    return { id, label: t(titleKey), icon, content: <Content /> }
  })
  return (
    <PanelTabs
      allowDeselect
      value={activeTab}
      onTabChange={setActiveTab}
      inactiveBackgroundColor={color.tint}
      inactiveColor={color.text}
      tabs={tabs}
    />
  )
}

import { useEffect, useRef } from 'react'
import { styled } from 'styled-components'
import { toPanelAttachment } from '#renderer/context'
import { useCurrentDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { sampleDevice, sampleProfile, useSampleTexts } from '#renderer/testing'
import { PanelBody, PanelExpandButton } from './body/index.ts'
import { PanelInputShell } from './composer/index.ts'
import { DeviceSwapSelect } from './device/device-swap-select.tsx'
import { PanelQuickSettings } from './settings/index.ts'
import { useDesktopPanelStore } from './store/index.ts'

/** As wide as the panel is at a side of the screen. */
const Side = styled.div`
  width: 438px;
  max-width: 100%;
`

/** With everything that may stand in it at once. */
export const OpenPanel = () => {
  const { sentence, action, longAction } = useSampleTexts()
  useEffect(() => {
    const { setIsModuleMissing, addBackgroundTypedEntry, clearBackgroundTypedEntries } =
      useAccessibilityStore.getState()
    setIsModuleMissing(true)
    addBackgroundTypedEntry(sentence)
    useDesktopPanelStore.setState({
      composerText: sentence,
      isKeyboardError: true,
      keyboardErrorReason: 'permission',
    })
    const macros = [action, longAction].map((name) => ({ name, commands: [name.toLowerCase()], events: [] }))
    useCurrentDeviceStore.setState({ currentProfile: sampleProfile(action, { configuration: { macros } }) })
    const control = { id: action, name: longAction, commands: [sentence] }
    useGlobalCustomControlsStore.setState({ currentDeviceControls: { global: [control], device: [] } })
    return clearBackgroundTypedEntries
  }, [sentence, action, longAction])
  return (
    <Side>
      <PanelBody panelRef={useRef(null)} />
    </Side>
  )
}

/** With files, and with all that can be wrong about them. */
export const Composer = () => {
  useEffect(() => {
    const attachments = ['C:\\Work\\Lamp.png', 'C:\\Work\\Prices.xlsx'].map((path) =>
      toPanelAttachment(path, 'file'),
    )
    useDesktopPanelStore.setState({
      panelMode: 'automate',
      panelContext: { source: 'clipboard' },
      composerDraft: { attachments, selectedSkillIds: [], selectedMcpServerIds: [] },
    })
  }, [])
  return (
    <Side>
      <PanelInputShell />
    </Side>
  )
}

export const QuickSettings = () => {
  useEffect(() => useDesktopPanelStore.getState().setIsSettingsOpen(true), [])
  return (
    <Side>
      <PanelQuickSettings />
    </Side>
  )
}

export const CollapsedPanel = () => <PanelExpandButton toggleButtonRef={useRef(null)} />

export const DeviceSwitch = () => {
  const { action, longAction } = useSampleTexts()
  const devices = [sampleDevice('computer'), sampleDevice('console', { nameOverride: longAction })]
  return (
    <Side>
      <DeviceSwapSelect options={devices} selectedIndex={1} groupLabel={action} onSelect={() => {}} />
    </Side>
  )
}

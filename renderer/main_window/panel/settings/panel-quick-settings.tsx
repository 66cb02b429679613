import { type KeyboardEvent, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { useCameraControlsStore } from '#renderer/camera'
import { Icon } from '#renderer/design-system/icons'
import { TourTarget } from '#renderer/design-system/layout'
import { LabelSmall, TitleXSmall } from '#renderer/design-system/type'
import { PANEL_SETTINGS_SECTION_ID } from '#renderer/navigation'
import { AppearanceQuickRows, QuickSettings } from '#renderer/settings'
import { useVoiceCommandsStore } from '#renderer/speech'
import { publish } from '#shared/events'
import { borderRadius } from '#shared/theme'
import { focusField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { CameraSelectRow } from './camera-select-row.tsx'
import { DeviceFlagSwitchRow } from './device-flag-switch-row.tsx'
import { MicrophoneSelectRow } from './microphone-select-row.tsx'

const FOLDING_MS = 250

const Fold = styled.div<{ $isOpen: boolean }>`
  display: grid;
  grid-template-rows: ${({ $isOpen }) => ($isOpen ? '1fr' : '0fr')};

  @media (prefers-reduced-motion: no-preference) {
    transition: grid-template-rows ${FOLDING_MS}ms ease-in-out;

    @starting-style {
      grid-template-rows: 0fr;
    }
  }
`

/** With room at its sides for the rings around what has the keyboard. */
const Section = styled.section`
  min-height: 0;
  margin-inline: -0.5rem;
  padding-inline: 0.5rem;
  overflow: hidden;

  &::after {
    display: block;
    border-bottom: 1px solid ${({ theme }) => theme.color.border};
    content: '';
  }
`

const Advanced = styled.button`
  display: flex;
  align-items: center;
  justify-content: space-between;
  width: 100%;
  min-height: 2.5rem;
  margin-block: 0.25rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.sm};
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  cursor: pointer;

  &:hover {
    color: ${({ theme }) => theme.color.accent};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -2px;
  }
`

/** Leads to everything else that can be set for this device, in the main window. */
const AdvancedSettings = ({ deviceId }: { deviceId: string | undefined }) => {
  const { t } = useTranslation()
  const show = () => {
    useDesktopPanelStore.getState().setIsSettingsOpen(false)
    if (deviceId)
      publish('navigateTo', {
        path: '/settings',
        params: { selectedDeviceId: deviceId, scrollToSection: 'device' },
      })
  }
  return (
    <TourTarget tourTargetId="panel-settings-advanced">
      <Advanced type="button" onClick={show}>
        <LabelSmall as="span">{t('common:settings.advanced.title')}</LabelSmall>
        <Icon name="forward" size={1} />
      </Advanced>
    </TourTarget>
  )
}

/** Stays true: what is being set doesn't vanish under somebody's hand. */
const useSeen = (isNow: boolean): boolean => {
  const [isSeen, setIsSeen] = useState(isNow)
  if (isNow && !isSeen) setIsSeen(true)
  return isSeen
}

const closeOnEscape = (event: KeyboardEvent<HTMLElement>) => {
  if (event.key !== 'Escape') return
  // The panel stays, and so do the settings while it is about the list of a select.
  event.stopPropagation()
  if (event.target instanceof Element && event.target.closest('select:open')) return
  useDesktopPanelStore.getState().setIsSettingsOpen(false)
  focusField()
}

const PanelQuickSettingsSection = () => {
  const { t } = useTranslation()
  const { deviceId } = useParams()
  const isVoiceSeen = useSeen(useVoiceCommandsStore((state) => state.isListening))
  const isCameraSeen = useSeen(useDesktopPanelStore((state) => state.isCameraRunning))
  useEffect(() => void useCameraControlsStore.getState().updateDeviceList(), [])
  const headingId = `${PANEL_SETTINGS_SECTION_ID}-title`
  return (
    <Section id={PANEL_SETTINGS_SECTION_ID} aria-labelledby={headingId} onKeyDown={closeOnEscape}>
      <QuickSettings>
        <TitleXSmall as="h2" id={headingId}>
          {t('common:settings.title')}
        </TitleXSmall>
        {deviceId && isVoiceSeen && (
          <>
            <MicrophoneSelectRow />
            <DeviceFlagSwitchRow
              deviceId={deviceId}
              flag="isOptimisticVoiceModel"
              label={t('common:microphone.edit.optimistic.option')}
            />
          </>
        )}
        {deviceId && (
          <TourTarget tourTargetId="profile-switching">
            <DeviceFlagSwitchRow
              deviceId={deviceId}
              flag="isAutoProfileSwitchingEnabled"
              label={t('common:profile.autoProfileSwitching.title')}
            />
          </TourTarget>
        )}
        {isCameraSeen && <CameraSelectRow />}
        <AppearanceQuickRows hasPanelButton />
        <AdvancedSettings deviceId={deviceId} />
      </QuickSettings>
    </Section>
  )
}

/** What people change while they work: it unfolds under the panel's header. */
export const PanelQuickSettings = () => {
  const isOpen = useDesktopPanelStore((state) => state.isSettingsOpen)
  const [isThere, setIsThere] = useState(isOpen)
  if (isOpen && !isThere) setIsThere(true)
  useEffect(() => {
    if (isOpen) return
    const timer = setTimeout(() => setIsThere(false), FOLDING_MS)
    return () => clearTimeout(timer)
  }, [isOpen])
  return (
    isThere && (
      <Fold $isOpen={isOpen} inert={!isOpen}>
        <PanelQuickSettingsSection />
      </Fold>
    )
  )
}

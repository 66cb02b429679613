import { useCallback, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls'
import { CircularProgress } from '#renderer/design-system/kit'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { BodyXSmall } from '#renderer/design-system/type'
import { invokeFromRenderer } from '#renderer/messaging'
import { openEdge } from '../body/index.ts'
import { EdgeAnchor } from './edge-anchor.ts'
import { useSolidAreas } from './use-solid-areas.ts'

const RELOADED_FOR = 'panel-reconnect-reloaded-device-id'

const Anchor = styled(EdgeAnchor)`
  display: flex;
  align-items: center;
  justify-content: center;
`

const Notice = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  padding: 0.5rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  ${openEdge}
`

const Ring = styled(CircularProgress)`
  width: 1rem;
  height: 1rem;
`

/** Stands in the panel's place while the device of its route isn't there, and looks for a way out. */
export const PanelReconnectPage = ({ delayMs = 4000 }: { delayMs?: number }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { deviceId = null } = useParams()
  const [isVisible, setIsVisible] = useState(false)
  const [isRetrying, setIsRetrying] = useState(false)
  const hasTried = useRef(false)
  const notice = useRef<HTMLDivElement>(null)
  useSolidAreas(notice)

  const recover = useCallback(() => {
    const { getLocalDevice, virtualDeviceId, updateOutputDeviceId } = useDeviceStore.getState()
    if (hasTried.current) return
    if (deviceId && getLocalDevice(deviceId) && sessionStorage.getItem(RELOADED_FOR) !== deviceId) {
      hasTried.current = true
      sessionStorage.setItem(RELOADED_FOR, deviceId)
      window.location.reload()
    } else if (virtualDeviceId) {
      hasTried.current = true
      updateOutputDeviceId(virtualDeviceId)
      void navigate(`/overlay/devices/${virtualDeviceId}/panel`, { replace: true })
    }
  }, [deviceId, navigate])

  useEffect(() => {
    const timer = setTimeout(() => {
      setIsVisible(true)
      recover()
    }, delayMs)
    return () => clearTimeout(timer)
  }, [delayMs, recover])

  const retry = async () => {
    setIsRetrying(true)
    try {
      useDeviceStore.getState().setDevices(await invokeFromRenderer('devices-get-all'))
      hasTried.current = false
      recover()
    } catch (error) {
      console.error('The devices could not be loaded', error)
    }
    setIsRetrying(false)
    window.location.reload()
  }

  return (
    <Anchor id="panel-overlay">
      {isVisible && (
        <Notice ref={notice} role="status">
          <Ring />
          <BodyXSmall as="span">{t('common:panel.reconnecting')}</BodyXSmall>
          <TinyIconButton
            icon="sync"
            label={t('common:panel.reconnectRetry')}
            disabled={isRetrying}
            onClick={retry}
          />
        </Notice>
      )}
    </Anchor>
  )
}

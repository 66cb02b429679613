import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { useCameraControlsStore } from '#renderer/camera'
import { displayNameOf, useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { pressedBy, pressesOf, type WayIn } from '#renderer/controls/commands'
import { panelRoute } from '#renderer/navigation'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import { useIsRemoteDevice } from '../device/index.ts'
import { followOwnSettings, isFaceAlone, LATE_NEWS_MS, tell } from './face-alone.ts'
import { tryCameras, tryLanguages, tryMicrophones, trySensitivities } from './try-others.ts'

/** Has a smile that is held for seconds do something while it is wanted. */
const useLongSmile = (isWanted: boolean, act: () => void) => {
  const answer = useEffectEvent(act)
  useEffect(() => {
    if (!isWanted) return
    const { answerWithSmile } = useCameraControlsStore.getState()
    answerWithSmile(() => answer())
    return () => answerWithSmile(null)
  }, [isWanted])
}

/** With what somebody has turned to another device, on which their presses count from then on. */
const useLeftBy = (): WayIn | null => {
  const isAway = useIsRemoteDevice()
  const [leftBy, setLeftBy] = useState<WayIn | null>(null)
  useEffect(() => {
    const by = isAway ? pressedBy(LATE_NEWS_MS) : null
    setLeftBy(by)
    if (!by) return
    const device = displayNameOf(useCurrentDeviceStore.getState().device)
    const [phrase = ''] = pressesOf([i18n.t('common:home.connection')])
    tell(by === 'face' ? 'smileToReturn' : 'sayToReturn', {
      device,
      phrase: i18n.t('common:panel.phrase', { text: phrase }),
    })
  }, [isAway])
  return leftBy
}

/** A camera that a face has paused waits for a smile. */
const useRestsByFace = (): boolean => {
  const isPaused = useCameraControlsStore((state) => state.isPaused)
  const [isByFace, setIsByFace] = useState(false)
  useEffect(() => {
    const isRest = isPaused && isFaceAlone()
    setIsByFace(isRest)
    if (isRest) tell('smileToResume')
  }, [isPaused])
  return isByFace
}

/** Keeps the ways open by which somebody controls this computer without their hands. */
export const useWaysBack = (): void => {
  const navigate = useNavigate()
  const isLeftByFace = useLeftBy() === 'face'
  const rests = useRestsByFace()
  useLongSmile(rests || isLeftByFace, () => {
    const { virtualDeviceId } = useDeviceStore.getState()
    if (rests) useCameraControlsStore.getState().handleTogglePause()
    else if (virtualDeviceId) void navigate(panelRoute(virtualDeviceId), { replace: true })
  })
  useEffect(
    () => together(followOwnSettings(), tryCameras(), trySensitivities(), tryMicrophones(), tryLanguages()),
    [],
  )
}

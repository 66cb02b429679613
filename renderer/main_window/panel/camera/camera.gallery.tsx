import { useEffect } from 'react'
import { styled } from 'styled-components'
import { useCameraControlsStore } from '#renderer/camera'
import { Button } from '#renderer/design-system/buttons'
import { CameraToggleButton, PanelCameraView } from './index.ts'

const live = {
  isReady: true,
  isPaused: false,
  availableCameraCount: 2,
  checkVideoPermissions: 'approved',
  failure: null,
} as const

/** The camera shows one of them at a time. */
const states = {
  live,
  paused: { ...live, isPaused: true },
  loading: { ...live, isReady: false },
  'not allowed': { ...live, isReady: false, checkVideoPermissions: 'denied' },
  'no camera': { ...live, isReady: false, failure: 'noCamera' },
  failed: { ...live, isReady: false, failure: 'failed' },
} as const

/** As wide as the panel is at a side of the screen. */
const Side = styled.div`
  display: grid;
  gap: 1rem;
  width: 410px;
  max-width: 100%;
  margin-top: 1rem;
`

const show = (name: keyof typeof states) => useCameraControlsStore.setState(states[name])

export const CameraStates = () => {
  useEffect(() => show('live'), [])
  return (
    <>
      {Object.keys(states).map((name) => (
        <Button key={name} $size="small" onClick={() => show(name as keyof typeof states)}>
          {name}
        </Button>
      ))}
      <Side>
        <CameraToggleButton />
        <PanelCameraView />
      </Side>
    </>
  )
}

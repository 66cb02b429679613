import { styled } from 'styled-components'
import { useCameraControlsStore } from '#renderer/camera'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import { useDesktopPanelStore } from '../store/index.ts'
import { useCommandFlash } from '../voice/index.ts'
import { useCameraCanvas } from './use-camera-canvas.ts'

const Round = styled.span<{ $size: number; $isFlashing: boolean }>`
  position: relative;
  display: grid;
  flex-shrink: 0;
  place-items: center;
  width: ${({ $size }) => $size}px;
  height: ${({ $size }) => $size}px;
  border: 3px solid ${({ theme, $isFlashing }) => theme.color[$isFlashing ? 'warning' : 'indicator']};
  border-radius: ${borderRadius.round};
  color: ${({ theme }) => theme.color.text};
  overflow: clip;

  canvas {
    position: absolute;
    width: 100%;
    height: 100%;
    transform: scaleX(-1);
  }

  svg {
    position: relative;
  }
`

const Paused = styled.span`
  position: absolute;
  inset: 0;
  display: grid;
  place-items: center;
  background: color-mix(in srgb, ${({ theme }) => theme.color.background} 70%, transparent);
`

/** Whether somebody is watched at this moment, as far as there is a picture of it. */
export const useIsPictureThere = (): boolean => {
  const isReady = useCameraControlsStore((state) => state.isReady)
  return useDesktopPanelStore((state) => state.isCameraRunning) && isReady
}

/** What the camera sees, small. Its frame answers to each command. */
export const CameraThumbnail = ({ size }: { size: number }) => {
  const canvas = useCameraCanvas('thumbnail')
  const isPaused = useCameraControlsStore((state) => state.isPaused)
  const isFlashing = useCommandFlash('cameraCommandHandled')
  return (
    <Round $size={size} $isFlashing={isFlashing}>
      <canvas ref={canvas} />
      {isPaused && (
        <Paused>
          <Icon name="pause2" sizeInPx={size / 2} />
        </Paused>
      )}
    </Round>
  )
}

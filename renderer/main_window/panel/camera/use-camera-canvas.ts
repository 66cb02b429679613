import { type RefObject, useEffect, useRef } from 'react'
import { useCameraControlsStore } from '#renderer/camera'

/** A canvas on which the camera's picture is seen as long as it is there. */
export const useCameraCanvas = (use: 'full' | 'thumbnail'): RefObject<HTMLCanvasElement | null> => {
  const canvas = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    const { current: shown } = canvas
    const { setCanvasElement, releaseCanvasElement } = useCameraControlsStore.getState()
    if (!shown) return
    setCanvasElement(shown, use)
    return () => releaseCanvasElement(shown)
  }, [use])
  return canvas
}

import { type RefObject, useEffect, useRef } from 'react'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'

const TOUCH_REST_MS = 100

let isLetThrough = true

const letThrough = (isOn: boolean) => {
  isLetThrough = isOn
  sendFromRenderer('panel-click-through', isOn)
}

/** The pointer works with the panel while it is on it, and with what is below everywhere else. */
export const usePointerCapture = (isBlocked: () => boolean) => {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const rest = () => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => letThrough(true), TOUCH_REST_MS)
  }
  return {
    onPointerEnter: () => letThrough(false),
    // It may have come in while somebody found out that it was elsewhere.
    onPointerMove: () => {
      if (isLetThrough) letThrough(false)
    },
    onPointerLeave: () => {
      if (!isBlocked()) letThrough(true)
    },
    onTouchStartCapture: () => letThrough(false),
    onTouchEnd: rest,
    onTouchCancel: rest,
  }
}

/** Where the pointer rests may change without a move of its own. */
const followPointer = async (box: HTMLElement | null) => {
  const point = await invokeFromRenderer('panel-cursor-point').catch(() => null)
  const below = point && document.elementFromPoint(point.x, point.y)
  letThrough(!below || !box?.contains(below))
}

/**
 * Keeps the window solid exactly where there is something to press. While something floats above the
 * panel, all of the window takes the pointer.
 */
export const useClickThrough = (box: RefObject<HTMLElement | null>, isBlocked: boolean) => {
  const isBlockedNow = useRef(isBlocked)
  const wasBlocked = useRef<boolean>(undefined)
  useEffect(() => {
    isBlockedNow.current = isBlocked
    if (isBlocked) letThrough(false)
    else if (wasBlocked.current !== false) void followPointer(box.current)
    wasBlocked.current = isBlocked
  }, [box, isBlocked])
  useEffect(
    () =>
      onRendererEvent('panel-pointer-over', () => {
        if (isLetThrough) void followPointer(box.current)
      }),
    [box],
  )
  return usePointerCapture(() => isBlockedNow.current)
}

import { useLayoutEffect, useRef } from 'react'
import { offeredModes, type PanelMode } from '#renderer/modes'
import { useIsTextGenerationDisabled } from '#renderer/text-generation'
import { useIsRemoteDevice } from '../device/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** The modes that are possible now. The panel leaves another one, and returns to it as soon as there is a choice. */
export const useOfferedModes = (): ReturnType<typeof offeredModes> => {
  const isControlOnly = [useIsRemoteDevice(), useIsTextGenerationDisabled()].includes(true)
  const mode = useDesktopPanelStore((state) => state.panelMode)
  const replaced = useRef<PanelMode>(null)
  useLayoutEffect(() => {
    if (isControlOnly && mode !== 'control') {
      replaced.current = mode
      useDesktopPanelStore.setState({ panelMode: 'control' })
    } else if (!isControlOnly && replaced.current) {
      if (mode === 'control') useDesktopPanelStore.setState({ panelMode: replaced.current })
      replaced.current = null
    }
  }, [isControlOnly, mode])
  return offeredModes(isControlOnly)
}

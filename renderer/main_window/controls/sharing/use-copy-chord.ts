import { useEffect } from 'react'
import { useEditProfileStore } from '#renderer/controls/profile-editor'

/** Copying without anything selected takes the whole profile, as a text that other programs can keep. */
export const useCopyChord = (): void =>
  useEffect(() => {
    const copy = (event: ClipboardEvent) => {
      const isInField =
        event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]')
      if (isInField || !window.getSelection()?.isCollapsed) return
      const profile = useEditProfileStore.getState().getUserDeviceProfileFromState()
      event.clipboardData?.setData('text/plain', JSON.stringify(profile))
      event.preventDefault()
    }
    document.addEventListener('copy', copy)
    return () => document.removeEventListener('copy', copy)
  }, [])

import { useEffect, useState } from 'react'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { ImageInputCapability } from '#shared/workflow'

/** Whether the assistant can look at pictures; null while that isn't known. */
export const useWorkflowImageInputCapability = (): ImageInputCapability | null => {
  const [capability, setCapability] = useState<ImageInputCapability | null>(null)
  useEffect(() => {
    let isShown = true
    const end = onRendererEvent('workflow-image-input-changed', setCapability)
    invokeFromRenderer('workflow-image-input').then(
      (answer) => {
        if (isShown) setCapability(answer)
      },
      () => undefined,
    )
    return () => {
      isShown = false
      end()
    }
  }, [])
  return capability
}

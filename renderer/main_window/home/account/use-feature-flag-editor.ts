import { useRef, useState } from 'react'
import { useDeviceStore } from '#renderer/controls'
import { ApiResult } from '#shared/cloud'
import { EnableHeadMouseMode } from '#shared/features'

/** The head moves the pointer no more, on any device. */
const endHeadMouseMode = async (): Promise<void> => {
  const { devices, updateDevice } = useDeviceStore.getState()
  for (const device of devices) {
    const { mouseMoveMode } = device.expressionSettings ?? {}
    if (!mouseMoveMode || mouseMoveMode === 'Off') continue
    await updateDevice(device.id, {
      expressionSettings: {
        mouseMoveMode: 'Off',
        mouseMoveLeftExpression: null,
        mouseMoveRightExpression: null,
        mouseMoveUpExpression: null,
        mouseMoveDownExpression: null,
      },
    })
  }
}

/** The features that somebody turned on, while a screen changes them. */
export const useFeatureFlagEditor = (initial: readonly string[]) => {
  const [featureFlags, setFeatureFlags] = useState(initial)
  /** Ahead of the state when one event changes several. */
  const latest = useRef(initial)
  const saved = useRef(initial)

  const updateFeatureFlags = (name: string, isEnabled: boolean): void => {
    if (latest.current.includes(name) === isEnabled) return
    latest.current = isEnabled ? [...latest.current, name] : latest.current.filter((flag) => flag !== name)
    setFeatureFlags(latest.current)
  }

  /** Called once the list was saved: some features leave something behind when they are turned off. */
  const handleExtendedFeatureFlagChange = async (): Promise<ApiResult> => {
    const edited = latest.current
    try {
      if (saved.current.includes(EnableHeadMouseMode) && !edited.includes(EnableHeadMouseMode))
        await endHeadMouseMode()
      saved.current = edited
      return ApiResult.Ok()
    } catch (error) {
      console.error('A change of features could not be completed', error)
      return ApiResult.Unexpected()
    }
  }

  return { featureFlags, updateFeatureFlags, handleExtendedFeatureFlagChange }
}

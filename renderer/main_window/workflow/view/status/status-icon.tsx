import { CheckCircleIcon } from '@phosphor-icons/react/dist/csr/CheckCircle'
import { CircuitryIcon } from '@phosphor-icons/react/dist/csr/Circuitry'
import { HandPalmIcon } from '@phosphor-icons/react/dist/csr/HandPalm'
import { HourglassHighIcon } from '@phosphor-icons/react/dist/csr/HourglassHigh'
import { HourglassLowIcon } from '@phosphor-icons/react/dist/csr/HourglassLow'
import { HourglassMediumIcon } from '@phosphor-icons/react/dist/csr/HourglassMedium'
import { StrategyIcon } from '@phosphor-icons/react/dist/csr/Strategy'
import { WarningCircleIcon } from '@phosphor-icons/react/dist/csr/WarningCircle'
import { useEffect, useState } from 'react'
import { useTheme } from 'styled-components'
import { TypingDotsIcon } from '#renderer/design-system/brand'
import { useReducedMotion } from '#renderer/design-system/hooks'
import type { WorkflowStatus } from '#shared/workflow'

const size = { width: '1.25rem', height: '1.25rem', 'aria-hidden': true } as const

const sand = [HourglassHighIcon, HourglassMediumIcon, HourglassLowIcon]
const SAND_MS = 500

const Hourglass = () => {
  const isStill = useReducedMotion()
  const [turn, setTurn] = useState(0)
  useEffect(() => {
    if (isStill) return
    const timer = setInterval(() => setTurn((before) => before + 1), SAND_MS)
    return () => clearInterval(timer)
  }, [isStill])
  const Picture = sand[turn % sand.length] ?? HourglassHighIcon
  return <Picture {...size} />
}

/** Where a run stands, for the eye alone: the words beside it say the same. */
export const WorkflowStatusIcon = ({ status }: { status: WorkflowStatus }) => {
  const { color } = useTheme()
  switch (status) {
    case 'initializing':
      return <Hourglass />
    case 'planning':
      return <StrategyIcon {...size} />
    case 'thinking':
    case 'executing-start':
    case 'executing-progress':
      return <TypingDotsIcon {...size} />
    case 'waitingForUser':
    case 'executing-type-focus-block':
      return <HandPalmIcon {...size} />
    case 'idle':
    case 'terminated':
      return <CircuitryIcon {...size} />
    case 'failed':
    case 'canceled':
    case 'executing-org-block':
    case 'executing-destructive-block':
      return <WarningCircleIcon {...size} weight="bold" color={color.error} />
    default:
      return <CheckCircleIcon {...size} />
  }
}

import { xor } from 'es-toolkit'
import { useEffect, useRef, useState } from 'react'
import { useMcpStore } from '#renderer/extensions/stores'
import type { McpServer } from '#shared/extensions'
import { tellFailure } from '../tell-failure.ts'

const PAUSE_MS = 600

/** The tools of a server that are off. Many are often changed at once: they are stored after a pause, or at the end. */
export const useToolChoice = ({
  id,
  disabledTools = [],
}: McpServer): [disabledTools: readonly string[], choose: (disabledTools: readonly string[]) => void] => {
  const [chosen, setChosen] = useState<readonly string[]>()
  const stored = useRef(disabledTools)
  const save = useRef<() => void>(undefined)

  useEffect(() => {
    if (!chosen) return
    save.current = () => {
      save.current = undefined
      if (xor([...chosen], [...stored.current]).length === 0) return
      const before = stored.current
      stored.current = chosen
      useMcpStore
        .getState()
        .setDisabledTools(id, chosen)
        .catch((error: unknown) => {
          stored.current = before
          setChosen(undefined)
          tellFailure(error)
        })
    }
    const timer = setTimeout(() => save.current?.(), PAUSE_MS)
    return () => clearTimeout(timer)
  }, [chosen, id])
  useEffect(() => () => save.current?.(), [])

  return [chosen ?? disabledTools, setChosen]
}

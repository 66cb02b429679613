import { useEffect, useState } from 'react'
import { useSkillsStore } from '#renderer/extensions/stores'
import type { SkillFileEntry } from '#shared/extensions'

interface SkillContents {
  /** Empty when there are no instructions to be read. */
  body: string
  files: readonly SkillFileEntry[]
}

/** Reads a skill's content; null until that is there. */
export const useSkillContents = (id: string): SkillContents | null => {
  const [read, setRead] = useState<SkillContents & { id: string }>()
  useEffect(() => {
    let isWanted = true
    const { getBody, listFiles } = useSkillsStore.getState()
    void Promise.all([getBody(id).catch(() => null), listFiles(id).catch(() => [])]).then(([body, files]) => {
      if (isWanted) setRead({ id, body: body ?? '', files })
    })
    return () => {
      isWanted = false
    }
  }, [id])
  return read?.id === id ? read : null
}

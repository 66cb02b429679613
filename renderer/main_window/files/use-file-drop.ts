import { type DragEvent, useRef, useState } from 'react'
import { filePath, invokeFromRenderer } from '#renderer/messaging'
import type { ChosenPath } from '#shared/ipc'

const carriesFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer.types.includes('Files')

/** Takes files and folders that are dropped on an element. `isOver` is true while somebody holds some above it. */
export const useFileDrop = (take: (paths: readonly ChosenPath[]) => void) => {
  /** Entering a part of the element comes before leaving the part before. */
  const depth = useRef(0)
  const [isOver, setIsOver] = useState(false)
  const enter = (change: 1 | -1) => (event: DragEvent) => {
    if (!carriesFiles(event)) return
    event.preventDefault()
    depth.current = Math.max(0, depth.current + change)
    setIsOver(depth.current > 0)
  }
  return {
    isOver,
    dropTarget: {
      onDragEnter: enter(1),
      onDragLeave: enter(-1),
      onDragOver(event: DragEvent) {
        if (!carriesFiles(event)) return
        // Without it the page itself would be replaced by the file.
        event.preventDefault()
        event.dataTransfer.dropEffect = 'copy'
      },
      onDrop(event: DragEvent) {
        if (!carriesFiles(event)) return
        event.preventDefault()
        depth.current = 0
        setIsOver(false)
        const paths = [...event.dataTransfer.files].map(filePath).filter(Boolean)
        invokeFromRenderer('computer-look-at-paths', paths).then(
          (found) => {
            if (found.length > 0) take(found)
          },
          (error: unknown) => console.error('What was dropped could not be read:', error),
        )
      },
    },
  }
}

import type { ComponentProps } from 'react'
import { useScrollArea } from '../hooks/index.ts'

export const ScrollArea = (props: ComponentProps<'div'>) => (
  <div {...props} {...useScrollArea<HTMLDivElement>()} />
)

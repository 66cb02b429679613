import type { ReactNode } from 'react'
import { Note } from './note.tsx'

/** Something works less well than it looks, and here is why. */
export const Notice = ({ children }: { children: ReactNode }) => <Note tone="warning">{children}</Note>

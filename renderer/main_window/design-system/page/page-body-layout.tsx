import type { ReactNode } from 'react'
import { MAIN_CONTENT_ID } from '#renderer/navigation'
import { BodyHeaderWrapper, BodyLayout, BodyMainContent, BodyPageContent } from './body.ts'
import { SkipToMainLink } from './skip-to-main-link.tsx'

interface PageBodyLayoutProps {
  children: ReactNode
  headerContent?: ReactNode
  /** Pixels of the window's height that something else takes. */
  offset?: number
}

/** A whole window: a header, and one page that scrolls below it. */
export const PageBodyLayout = ({ children, headerContent, offset = 0 }: PageBodyLayoutProps) => (
  <BodyLayout $offset={offset}>
    <SkipToMainLink scrollToId={MAIN_CONTENT_ID} />
    <BodyHeaderWrapper>{headerContent}</BodyHeaderWrapper>
    <BodyPageContent>
      <BodyMainContent>{children}</BodyMainContent>
    </BodyPageContent>
  </BodyLayout>
)

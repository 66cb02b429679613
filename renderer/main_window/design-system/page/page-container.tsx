import type { ComponentProps, ReactNode } from 'react'
import { PageToolbarWithBack } from '../navigation/index.ts'
import { ToolbarPageContainer } from './toolbar-page-containers.tsx'

interface PageContainerProps extends ComponentProps<typeof PageToolbarWithBack> {
  children: ReactNode
}

/** A page that was opened from another one, with the way back above it. */
export const PageContainer = ({ children, withBackButton = true, ...toolbar }: PageContainerProps) => (
  <>
    <PageToolbarWithBack {...toolbar} withBackButton={withBackButton} />
    <ToolbarPageContainer>{children}</ToolbarPageContainer>
  </>
)

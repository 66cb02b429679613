import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { useCurrentOrganization } from '#renderer/session'

interface OrgPageProps extends ComponentProps<typeof ToolbarPage> {
  title: string
  /** What the organization says of itself, unless the page has something else to say. */
  description?: string
  /** What can be done, at the end of the header. */
  headerContent?: ComponentProps<typeof PageWrapper>['children']
}

/** A page of the current organization. */
export const OrgPage = ({ title, description, headerContent, children, ...rest }: OrgPageProps) => {
  const { t } = useTranslation()
  const { currentOrg } = useCurrentOrganization()
  return (
    <ToolbarPage {...rest}>
      <PageWrapper
        title={title}
        description={description ?? (currentOrg?.description || t('common:organization.description'))}
      >
        {headerContent}
      </PageWrapper>
      {children}
    </ToolbarPage>
  )
}

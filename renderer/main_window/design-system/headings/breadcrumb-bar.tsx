import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { Tag } from '../content/index.ts'
import { CommonRowWrapper } from '../layout/index.ts'
import { type BreadcrumbItem, Breadcrumbs } from '../navigation/index.ts'
import { BodySmall, DisplaySmall, LightSmall } from '../type/index.ts'
import { HeaderChildWrap, HeaderTextWrap } from './header-containers.ts'

const Texts = styled(HeaderTextWrap)`
  gap: 0.25rem;
  padding-block: 0.5rem;
`

const TitleRow = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;

  /* People give names as they like, also without a single blank. */
  & > h1 {
    min-width: 0;
    overflow-wrap: break-word;
  }
`

interface BreadcrumbBarProps {
  /** A text is the page's first heading; an element is shown as it is. */
  title?: ReactNode
  description?: ReactNode
  /** A small line above the title. */
  prefix?: ReactNode
  /** Stands before the title. */
  tag?: string
  items?: readonly BreadcrumbItem[]
  /** What can be done, at the end. */
  children?: ReactNode
}

/** The header of a page: where it belongs, what it is, and what can be done there. */
const BreadcrumbBar = ({ title = '', description, prefix, tag, items, children }: BreadcrumbBarProps) => {
  const { t } = useTranslation()
  const { managedOrgId } = useParams()
  const shownTag = managedOrgId ? t('common:organization.managed.titleShort') : tag
  return (
    <>
      {items && <Breadcrumbs items={items} />}
      <CommonRowWrapper>
        <Texts>
          {prefix && <LightSmall>{prefix}</LightSmall>}
          <TitleRow>
            {shownTag && <Tag label={shownTag} size="small" />}
            {typeof title === 'string' ? <DisplaySmall as="h1">{title}</DisplaySmall> : title}
          </TitleRow>
          {description && <BodySmall>{description}</BodySmall>}
        </Texts>
        {children && <HeaderChildWrap>{children}</HeaderChildWrap>}
      </CommonRowWrapper>
    </>
  )
}
export default BreadcrumbBar

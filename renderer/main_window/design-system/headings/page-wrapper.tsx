import type { ComponentProps } from 'react'
import { useBreadcrumbs } from '../navigation/index.ts'
import BreadcrumbBar from './breadcrumb-bar.tsx'

/**
 * A page's header, with the way to it as its routes tell it unless `items` say otherwise. A way of one step would
 * only repeat the title.
 */
export const PageWrapper = ({ items, ...rest }: ComponentProps<typeof BreadcrumbBar>) => {
  const { items: routed } = useBreadcrumbs()
  const shown = items ?? routed
  return <BreadcrumbBar {...rest} items={shown.length > 1 ? shown : undefined} />
}

import type { ComponentProps } from 'react'
import { useBreadcrumbs } from '../navigation/index.ts'
import BreadcrumbBar from './breadcrumb-bar.tsx'

/** A page's header, with the way to it as its routes tell it unless `items` say otherwise. */
export const PageWrapper = ({ items, ...rest }: ComponentProps<typeof BreadcrumbBar>) => {
  const { items: routed } = useBreadcrumbs()
  const shown = items ?? routed
  return <BreadcrumbBar {...rest} items={shown.length > 0 ? shown : undefined} />
}

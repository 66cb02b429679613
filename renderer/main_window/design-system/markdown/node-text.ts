import { isValidElement, type PropsWithChildren, type ReactNode } from 'react'

/** What can be read of a piece of the page, without its marks. */
export const nodeText = (node: ReactNode): string => {
  if (typeof node === 'string' || typeof node === 'number') return String(node)
  if (Array.isArray(node)) return node.map(nodeText).join('')
  return isValidElement<PropsWithChildren>(node) ? nodeText(node.props.children) : ''
}

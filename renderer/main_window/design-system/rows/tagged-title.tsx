import type { ReactNode } from 'react'
import { InlineTagNodeWrap } from '../cards/index.ts'

interface TaggedTitleProps {
  tagNode?: ReactNode
  title: string
}

export const TaggedTitle = ({ tagNode, title }: TaggedTitleProps) =>
  tagNode ? (
    <InlineTagNodeWrap>
      {tagNode} {title}
    </InlineTagNodeWrap>
  ) : (
    title
  )

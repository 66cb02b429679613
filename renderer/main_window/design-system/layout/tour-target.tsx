import type { ComponentProps } from 'react'

interface TourTargetProps extends Omit<ComponentProps<'div'>, 'id'> {
  /** As a tour names it, with or without "#". */
  tourTargetId: string
}

/** What a guided tour points at. The tour may move the focus here; the Tab key passes it by. */
export const TourTarget = ({ tourTargetId, ...rest }: TourTargetProps) => (
  <div tabIndex={-1} {...rest} id={tourTargetId.replace(/^#/, '')} />
)

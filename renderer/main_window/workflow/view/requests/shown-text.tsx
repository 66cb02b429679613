import { type ReactNode, useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useScrollArea } from '#renderer/design-system/hooks'
import { withEmptyLinesCounted } from './approval-values.ts'

const Area = styled.div`
  /* Room for the frame of a field that has the focus. */
  margin: -2px;
  padding: 2px;
  max-height: 16rem;
  overflow-y: auto;
`

const Text = styled.code`
  display: block;
  font-family: 'Fira Code', Consolas, monospace;
  overflow-wrap: anywhere;
  white-space: pre-wrap;
`

const Gap = styled.span`
  display: block;
  margin-block: 0.25rem;
  padding-inline: 0.5rem;
  border-inline-start: 3px solid ${({ theme }) => theme.color.warning};
  color: ${({ theme }) => theme.color.warning};
`

/** Holds what may be longer than there is room for. All of it can be reached, also by keys. */
export const ReadingArea = ({
  watch,
  children,
}: {
  /** Returns its own undoing. */
  watch: (area: HTMLElement) => () => void
  children: ReactNode
}) => {
  const { ref, tabIndex } = useScrollArea<HTMLDivElement>()
  useLayoutEffect(() => (ref.current ? watch(ref.current) : undefined), [ref, watch])
  return (
    <Area ref={ref} tabIndex={tabIndex}>
      {children}
    </Area>
  )
}

/** A text as it is. Only empty lines are counted instead of shown: below many of them nobody looks for more. */
export const ShownText = ({ children }: { children: string }) => {
  const { t } = useTranslation()
  return (
    <Text>
      {withEmptyLinesCounted(children).map((part, index) =>
        typeof part === 'string' ? (
          part
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: The parts of a text keep their places.
          <Gap key={index}>{t('common:smartTasks.aiWorkflows.approval.emptyLines', { count: part })}</Gap>
        ),
      )}
    </Text>
  )
}

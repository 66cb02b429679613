import { styled } from 'styled-components'
import { ActionList, type ActionListItem } from '#renderer/design-system/lists'
import { ContentWrapper, PageBodyLayout } from '#renderer/design-system/page'
import { useSampleTexts } from '#renderer/testing'
import { recordFrames } from './frame-recorder.ts'

// For whoever drives this page from outside.
Object.assign(window, { recordFrames })

/** As tall as a list of a thousand rows. */
const Nothing = styled.div`
  height: 2500rem;
`

const onClick = () => {}

/** `?rows=1000` shows a page that is measured while it scrolls; `?rows=0` an empty one to compare it with. */
export const LongList = ({ rows }: { rows: number }) => {
  const { name, sentence, action } = useSampleTexts()
  const items = Array.from(
    { length: rows },
    (_, index): ActionListItem => ({
      id: `${index}`,
      label: `${index + 1}. ${index % 3 ? name : sentence}`,
      title: sentence,
      icon: 'voiceControl',
      identifier: `${index}`,
      actions: [
        { icon: 'edit', label: action, showTooltip: true, onClick },
        { icon: 'delete', label: name, onClick },
      ],
      onClick,
    }),
  )
  return (
    <PageBodyLayout>
      <ContentWrapper>
        {rows > 0 ? (
          <ActionList items={items} selectedIds={['1']} onSelectionChange={onClick} />
        ) : (
          <Nothing />
        )}
      </ContentWrapper>
    </PageBodyLayout>
  )
}

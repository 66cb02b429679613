import { styled } from 'styled-components'
import { InTone } from '#renderer/design-system'
import { SendButton } from '#renderer/design-system/actions'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { PanelTabs } from '#renderer/design-system/navigation'
import { useSampleTexts } from '#renderer/testing'

const Column = styled.div`
  display: grid;
  gap: 0.75rem;
  width: 26rem;
  max-width: 100%;
`

export const Tones = () => {
  const { action, topics } = useSampleTexts()
  const tabs = topics.slice(1, 3).map(({ icon, title }) => ({ id: icon, icon, label: title, content: null }))
  return (['accent', 'control', 'create', 'automate'] as const).map((tone) => (
    <InTone key={tone} tone={tone}>
      <Column>
        <PanelTabs value={tabs[0]?.id ?? false} tabs={tabs} />
        <div>
          <Button>{action}</Button>{' '}
          <SendButton aria-label={action}>
            <Icon name="send" />
          </SendButton>
        </div>
      </Column>
    </InTone>
  ))
}

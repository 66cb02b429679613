import { useState } from 'react'
import { styled } from 'styled-components'
import {
  CopyButton,
  FooterButton,
  NorvantaActionButton,
  Pill,
  PillLabel,
  SendButton,
  SimpleTab,
  SimpleTabContainer,
  SplitButton,
  StarToggleButton,
} from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { useSampleTexts } from '#renderer/testing'

const Panel = styled.div`
  display: grid;
  gap: 0.25rem;
  width: 20rem;
`

export const PanelActions = () => {
  const { topics, longAction } = useSampleTexts()
  const [first, second] = topics
  const [isFavorite, setIsFavorite] = useState(false)
  const voice = [{ commandType: 'voice', command: first.title.toLowerCase() }]
  return (
    <Panel>
      <NorvantaActionButton
        id="1"
        label={first.title}
        commands={voice}
        isFavorite={isFavorite}
        onFavoriteClick={() => setIsFavorite(!isFavorite)}
      />
      <NorvantaActionButton
        id="2"
        label={longAction}
        commands={[...voice, { commandType: 'hotkey', command: 'hotkey_2' }]}
        onFavoriteClick={() => {}}
      />
      <NorvantaActionButton id="3" label={second.title} commands={voice} iconName={second.icon} isGlobal />
      <NorvantaActionButton id="4" label="" commands={[]} iconName="" />
    </Panel>
  )
}

export const WithAMenu = () => {
  const { topics, action, longAction } = useSampleTexts()
  return (
    <Panel>
      <SplitButton options={topics.map(({ title }) => title)} onSelect={() => {}} groupLabel={action} />
      <SplitButton options={[longAction]} onSelect={() => {}} groupLabel={action} />
    </Panel>
  )
}

export const FavoritesAndCopying = () => {
  const { name, action, sentence } = useSampleTexts()
  const [isFavorite, setIsFavorite] = useState(true)
  return (
    <>
      <StarToggleButton
        isFavorite={isFavorite}
        onToggle={() => setIsFavorite(!isFavorite)}
        addLabel={action}
        removeLabel={name}
      />
      <CopyButton text={sentence} />
    </>
  )
}

export const RoundButtons = () => {
  const { action } = useSampleTexts()
  return (
    <>
      <FooterButton aria-label={action}>
        <Icon name="camera" size={1.125} />
      </FooterButton>
      <FooterButton aria-label={action} $isActive aria-pressed>
        <Icon name="microphone" size={1.125} />
      </FooterButton>
      <FooterButton aria-label={action} $borderless disabled>
        <Icon name="settings" size={1.125} />
      </FooterButton>
      <SendButton aria-label={action}>
        <Icon name="send" size={1.125} />
      </SendButton>
      <SendButton aria-label={action} disabled>
        <Icon name="send" size={1.125} />
      </SendButton>
    </>
  )
}

export const Pills = () => {
  const { name, action } = useSampleTexts()
  return (
    <>
      <Pill $variant="active" aria-pressed>
        <PillLabel $variant="active">{name}</PillLabel>
      </Pill>
      <Pill aria-pressed={false}>
        <PillLabel>{action}</PillLabel>
      </Pill>
    </>
  )
}

export const Tabs = () => {
  const { topics } = useSampleTexts()
  const [shown, setShown] = useState(0)
  return (
    <SimpleTabContainer>
      {topics.slice(0, 4).map(({ title }, index) => (
        <SimpleTab key={title} isActive={index === shown} onClick={() => setShown(index)}>
          {title}
        </SimpleTab>
      ))}
    </SimpleTabContainer>
  )
}

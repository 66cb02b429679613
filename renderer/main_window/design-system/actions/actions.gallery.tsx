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
  const { name, longAction } = useSampleTexts()
  const [isFavorite, setIsFavorite] = useState(false)
  const voice = [{ commandType: 'voice', command: name.toLowerCase() }]
  return (
    <Panel>
      <NorvantaActionButton
        id="1"
        label={name}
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
      <NorvantaActionButton id="3" label={name} commands={voice} iconName="hub" isGlobal />
      <NorvantaActionButton id="4" label="" commands={[]} iconName="" />
    </Panel>
  )
}

export const WithAMenu = () => {
  const { name, action, longAction } = useSampleTexts()
  return (
    <Panel>
      <SplitButton options={[name, action, longAction]} onSelect={() => {}} groupLabel={action} />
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
  const { name, action, title } = useSampleTexts()
  const [shown, setShown] = useState(name)
  return (
    <SimpleTabContainer>
      {[name, action, title].map((text) => (
        <SimpleTab key={text} isActive={text === shown} onClick={() => setShown(text)}>
          {text}
        </SimpleTab>
      ))}
    </SimpleTabContainer>
  )
}

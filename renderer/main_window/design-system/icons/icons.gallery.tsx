import { useEffect, useState } from 'react'
import { styled } from 'styled-components'
import { Icon, IconBadge, type IconName, loadIcons } from '#renderer/design-system/icons'
import { BodyXXSmall } from '#renderer/design-system/type'

const Table = styled.ul`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(8.5rem, 1fr));
  gap: 1.25rem 0.5rem;
  width: 100%;
  margin: 0;
  padding: 0;
  list-style: none;
  text-align: center;
`

export const All = () => {
  const [names, setNames] = useState<IconName[]>([])
  useEffect(() => {
    void loadIcons().then((icons) => setNames((Object.keys(icons) as IconName[]).sort()))
  }, [])
  return (
    <Table>
      {names.map((name) => (
        <li key={name}>
          <Icon name={name} size={1.5} />
          <BodyXXSmall>{name}</BodyXXSmall>
        </li>
      ))}
    </Table>
  )
}

export const Weights = () =>
  (['regular', 'bold', 'fill'] as const).map((weight) => (
    <Icon key={weight} name="microphone" size={2} weight={weight} />
  ))

export const Sizes = () => (
  <>
    {[16, 20, 24, 32, 48, 100].map((size) => (
      <Icon key={size} name="voiceControl" size={size} />
    ))}
    <Icon name="microphoneOff" sizeInPx={24} ariaLabel="Microphone off" />
  </>
)

export const Badges = () => (
  <>
    <IconBadge name="microphone" iconColor="#0092ed" iconSize={24} circle />
    <IconBadge name="dataSecure" iconColor="#f3ad08" iconSize={24} circle />
    <IconBadge name="ai" iconColor="#17ad21" iconSize={24} />
    <IconBadge name="heart" iconColor="#f249ac" />
    <IconBadge name="keyboard" iconSize={24} />
  </>
)

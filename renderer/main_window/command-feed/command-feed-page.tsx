import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { getCommandDisplayIcon, getCommandDisplayName } from '#shared/commands'
import { borderRadius } from '#shared/theme'
import { type CommandFeedItem, followCommands } from './feed-items.ts'

const SHOWN_FOR = 3000

/** Entries gather at the lower right corner; what has no room any more is cut off at the top. */
const Feed = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-end;
  justify-content: flex-end;
  height: 100vh;
  padding: 0.5rem;
  overflow: hidden;
`

const List = styled.ul`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  min-width: 300px;
  max-width: 100%;
  margin: 0;
  padding: 0;
  list-style: none;
`

const Entry = styled.li<{ $isLocal: boolean }>`
  display: flex;
  flex-direction: column;
  gap: 0.25rem;
  padding: 0.625rem 0.875rem;
  border: 1px solid #000;
  border-radius: ${borderRadius.card};
  background: ${({ theme, $isLocal }) => theme.color[$isLocal ? 'accentCard' : 'card']};
  color: ${({ theme }) => theme.color.text};
`

/** In the full colour of texts too: nothing quieter outlasts the window's opacity. */
const Command = styled.span`
  display: flex;
  align-items: center;
  gap: 0.5rem;
`

const Output = styled.span`
  display: flex;
  align-items: center;
  justify-content: flex-end;
  gap: 0.625rem;
  font-size: 1.125rem;
  font-weight: 700;
  line-height: 1.35;
  text-align: end;
  overflow-wrap: anywhere;
`

interface Shown extends CommandFeedItem {
  readonly key: number
}

/** Every entry has its own time, also when the same is done twice. */
const useItems = (): readonly Shown[] => {
  const [items, setItems] = useState<readonly Shown[]>([])
  useEffect(() => {
    const timers = new Set<ReturnType<typeof setTimeout>>()
    let count = 0
    const end = followCommands((item) => {
      const shown = { ...item, key: ++count }
      setItems((others) => [...others, shown])
      const timer = setTimeout(() => {
        timers.delete(timer)
        setItems((others) => others.filter((other) => other !== shown))
      }, SHOWN_FOR)
      timers.add(timer)
    })
    return () => {
      end()
      for (const timer of timers) clearTimeout(timer)
    }
  }, [])
  return items
}

/** What Norvanta just did, newest at the bottom. Between commands nothing is there to be seen. */
export const CommandFeedPage = () => {
  const { t } = useTranslation()
  const items = useItems()
  return (
    <Feed id="command-overlay">
      {items.length > 0 && (
        <List>
          {items.map(({ key, command, output, variant, icon }) => (
            <Entry key={key} $isLocal={variant === 'local'}>
              {variant === 'local' && (
                <Command>
                  <Icon name={getCommandDisplayIcon(command) ?? 'logo'} size={1.125} />
                  {getCommandDisplayName(command, t)}
                </Command>
              )}
              <Output>
                {output}
                <Icon name={icon} size={1.375} />
              </Output>
            </Entry>
          ))}
        </List>
      )}
    </Feed>
  )
}

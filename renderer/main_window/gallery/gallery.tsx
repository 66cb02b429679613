import { type ReactNode, use } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { ThemeContext } from '#renderer/design-system'
import { SimpleTab, SimpleTabContainer } from '#renderer/design-system/actions'
import { FullLogo, FullLogoDark } from '#renderer/design-system/brand'
import { DisplayLarge, LabelXSmall, TitleXSmall } from '#renderer/design-system/type'
import { type Room, rooms } from './rooms.ts'

const Page = styled.div`
  display: grid;
  grid-template-columns: 15rem minmax(0, 1fr);
  align-items: start;

  @media (max-width: 60rem) {
    grid-template-columns: minmax(0, 1fr);
  }
`

const Side = styled.aside`
  position: sticky;
  top: 0;
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
  height: 100vh;
  padding: 1.75rem 1.25rem;
  border-inline-end: 1px solid ${({ theme }) => theme.color.sidebarDivider};
  background: ${({ theme }) => theme.color.card};
  overflow: auto;

  & > * {
    flex-shrink: 0;
  }

  @media (max-width: 60rem) {
    position: static;
    height: auto;
  }
`

const Caption = styled(LabelXSmall).attrs({ as: 'h2' })`
  margin: 0 0 0.5rem;
  color: ${({ theme }) => theme.color.textBodyLight};
`

const RoomLink = styled.a`
  display: block;
  margin-inline: -0.625rem;
  padding: 0.25rem 0.625rem;
  border-radius: 0.375rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[aria-current] {
    background: ${({ theme }) => theme.color.accentCard};
    color: ${({ theme }) => theme.color.text};
    font-weight: 500;
  }
`

const Rooms = styled.main`
  display: flex;
  flex-direction: column;
  gap: 6rem;
  max-width: 70rem;
  padding: 2.5rem 3rem 8rem;

  @media (max-width: 60rem) {
    padding-inline: 1.5rem;
  }
`

const Example = styled.section`
  margin-top: 1.5rem;
  padding-top: 1rem;
  border-top: 1px solid ${({ theme }) => theme.color.border};
`

const Stage = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 1rem;
  margin-block: 1.25rem 2.5rem;

  & > * {
    max-width: 100%;
  }
`

interface ChoiceProps<Value> {
  title: string
  values: readonly Value[]
  current: Value
  choose(value: Value): void
}

const Choice = <Value extends string | number>({ title, values, current, choose }: ChoiceProps<Value>) => (
  <div>
    <Caption>{title}</Caption>
    <SimpleTabContainer>
      {values.map((value) => (
        <SimpleTab key={value} isActive={value === current} onClick={() => choose(value)}>
          {value}
        </SimpleTab>
      ))}
    </SimpleTabContainer>
  </div>
)

/** `?room=buttons` shows one room alone. */
const only = new URLSearchParams(location.search).get('room')

const RoomLinks = ({ title, links, children }: { title: string; links: Room[]; children?: ReactNode }) => (
  <nav aria-label={title}>
    <Caption>{title}</Caption>
    {children}
    {links.map(({ id, title }) => (
      <RoomLink key={id} href={`?room=${id}`} aria-current={id === only ? 'page' : undefined}>
        {title}
      </RoomLink>
    ))}
  </nav>
)

/** Every component in all its states, for those who build screens with them. */
export const Gallery = () => {
  const { theme, setThemeDirectly, scaleSize, setScaleSize } = use(ThemeContext)
  const { i18n } = useTranslation()
  const Logo = useTheme().mode === 'light' ? FullLogo : FullLogoDark
  return (
    <Page>
      <Side>
        <Logo width="9rem" />
        <Choice title="Theme" values={['light', 'dark']} current={theme} choose={setThemeDirectly} />
        <Choice title="Root size" values={[12, 16, 20]} current={scaleSize} choose={setScaleSize} />
        <Choice
          title="Language"
          values={['en', 'de']}
          current={i18n.language}
          choose={(language) => i18n.changeLanguage(language)}
        />
        <RoomLinks title="Components" links={rooms.filter(({ isShared }) => isShared)}>
          <RoomLink href="?" aria-current={only ? undefined : 'page'}>
            All
          </RoomLink>
        </RoomLinks>
        <RoomLinks title="Parts of screens" links={rooms.filter(({ isShared }) => !isShared)} />
      </Side>
      <Rooms>
        {rooms
          .filter(({ id }) => !only || id === only)
          .map(({ id, title, examples }) => (
            <section key={id} aria-labelledby={id}>
              <DisplayLarge as="h1" id={id}>
                {title}
              </DisplayLarge>
              {examples.map(({ title, Show }) => (
                <Example key={title} aria-label={title} data-example={`${id}: ${title}`}>
                  <TitleXSmall as="h2">{title}</TitleXSmall>
                  <Stage>
                    <Show />
                  </Stage>
                </Example>
              ))}
            </section>
          ))}
      </Rooms>
    </Page>
  )
}

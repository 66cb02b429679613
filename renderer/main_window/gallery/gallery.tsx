import { use } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ThemeContext } from '#renderer/design-system'
import { Button } from '#renderer/design-system/buttons'
import { BodySmall, DisplayLarge, LabelSmall } from '#renderer/design-system/type'
import { rooms } from './rooms.ts'

const Page = styled.div`
  display: grid;
  grid-template-columns: 14rem minmax(0, 1fr);
  min-height: 100vh;

  @media (max-width: 48rem) {
    grid-template-columns: minmax(0, 1fr);
  }
`

const Side = styled.aside`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
  padding: 2rem 1.25rem;
  border-inline-end: 1px solid ${({ theme }) => theme.color.sidebarDivider};
  background: ${({ theme }) => theme.color.card};

  nav {
    display: flex;
    flex-direction: column;
    align-items: flex-start;
    gap: 0.5rem;
  }
`

const Choices = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.25rem;
`

const Rooms = styled.main`
  display: flex;
  flex-direction: column;
  gap: 4rem;
  max-width: 68rem;
  padding: 2rem 3rem 6rem;
`

const Room = styled.section`
  display: flex;
  flex-direction: column;
  gap: 2rem;
`

const Example = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const Stage = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 1rem;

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
    <LabelSmall as="p">{title}</LabelSmall>
    <Choices>
      {values.map((value) => (
        <Button
          key={value}
          $color={value === current ? 'solidAccent' : 'simple'}
          $size="small"
          aria-pressed={value === current}
          onClick={() => choose(value)}
        >
          {value}
        </Button>
      ))}
    </Choices>
  </div>
)

/** `?room=buttons` shows one room alone. */
const only = new URLSearchParams(location.search).get('room')
const shown = rooms.filter(({ id }) => !only || id === only)

/** Every component in all its states, for those who build screens with them. */
export const Gallery = () => {
  const { theme, setThemeDirectly, scaleSize, setScaleSize } = use(ThemeContext)
  const { i18n } = useTranslation()
  return (
    <Page>
      <Side>
        <Choice title="Theme" values={['light', 'dark']} current={theme} choose={setThemeDirectly} />
        <Choice title="Root size" values={[12, 16, 20]} current={scaleSize} choose={setScaleSize} />
        <Choice
          title="Language"
          values={['en', 'de']}
          current={i18n.language}
          choose={(language) => i18n.changeLanguage(language)}
        />
        <nav aria-label="Rooms">
          {shown.map(({ id, title }) => (
            <Button key={id} $color="text" href={`?room=${id}`}>
              {title}
            </Button>
          ))}
        </nav>
      </Side>
      <Rooms>
        {shown.map(({ id, title, examples }) => (
          <Room key={id} aria-labelledby={id}>
            <DisplayLarge as="h1" id={id}>
              {title}
            </DisplayLarge>
            {examples.map(({ title, Show }) => (
              <Example key={title} aria-label={title} data-example={`${id}: ${title}`}>
                <BodySmall as="h2">{title}</BodySmall>
                <Stage>
                  <Show />
                </Stage>
              </Example>
            ))}
          </Room>
        ))}
      </Rooms>
    </Page>
  )
}

import { type SubmitEvent, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { SendButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { BodySmall, BodyXSmall, DisplayLarge, LabelMedium, TitleXSmall } from '#renderer/design-system/type'
import { borderRadius, boxShadow } from '#shared/theme'
import { isTypingEarly } from './strip/early-keys.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 2rem;
  box-sizing: border-box;
  width: 100%;
  max-width: 640px;
  min-height: 100%;
  margin-inline: auto;
  padding: 2rem 1rem;
`

const Head = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.5rem;
  text-align: center;
  text-wrap: pretty;
`

const Mark = styled.div`
  display: grid;
  place-items: center;
  width: 5rem;
  height: 5rem;
  margin-bottom: 0.5rem;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.card};
  box-shadow: ${boxShadow.hover};
  color: ${({ theme }) => theme.color.accent};
`

const Tagline = styled(LabelMedium)`
  margin: 0;
  color: ${({ theme }) => theme.color.accent};
`

const Description = styled(BodySmall)`
  max-width: 34rem;
  color: ${({ theme }) => theme.color.textBody};
`

const Search = styled.form`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  padding: 0.375rem 0.375rem 0.375rem 1.25rem;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.input.background};

  &:focus-within {
    border-color: ${({ theme }) => theme.color.accent};
    box-shadow: 0 0 0 1px ${({ theme }) => theme.color.accent};
  }

  input {
    flex: 1;
    align-self: stretch;
    min-width: 0;
    min-height: 2.5rem;
    padding: 0;
    border: 0;
    outline: none;
    background: none;
    color: ${({ theme }) => theme.color.text};
    font-size: 1rem;
    text-overflow: ellipsis;
  }

  input::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    opacity: 1;
  }
`

const Features = styled.ul`
  display: grid;
  grid-template-columns: repeat(3, minmax(0, 1fr));
  gap: 0.75rem;
  width: 100%;
  margin: 0;
  padding: 0;
  list-style: none;

  @media (max-width: 639px) {
    grid-template-columns: minmax(0, 1fr);
  }
`

const Feature = styled.li`
  display: flex;
  flex-direction: column;
  gap: 0.25rem;
  padding: 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.card};
  overflow-wrap: break-word;

  & > :first-child {
    margin-bottom: 0.25rem;
    color: ${({ theme }) => theme.color.accent};
  }

  & > :last-child {
    color: ${({ theme }) => theme.color.textBody};
  }
`

const features = [
  ['dataSecure', 'separate'],
  ['ai', 'automation'],
  ['externalLink', 'handOff'],
] as const

/** What a new tab shows until it is sent somewhere. */
export const NewTabPage = ({ onNavigate }: { onNavigate(input: string): void }) => {
  const { t } = useTranslation()
  const texts = 'common:workspace.browser.home'
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (!isTypingEarly()) field.current?.focus()
  }, [])
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    onNavigate(field.current?.value.trim() ?? '')
  }
  return (
    <Column>
      <Head>
        <Mark>
          <Icon name="logo" size={2.5} />
        </Mark>
        <DisplayLarge as="h1">{t(`${texts}.title`)}</DisplayLarge>
        <Tagline as="p">{t(`${texts}.tagline`)}</Tagline>
        <Description>{t(`${texts}.description`)}</Description>
      </Head>
      <Search onSubmit={submit}>
        <input
          ref={field}
          type="text"
          inputMode="url"
          autoComplete="off"
          spellCheck={false}
          aria-label={t(`${texts}.searchPlaceholder`)}
          placeholder={t(`${texts}.searchPlaceholder`)}
        />
        <SendButton type="submit" aria-label={t(`${texts}.go`)} title={t(`${texts}.go`)}>
          <Icon name="forward" weight="bold" />
        </SendButton>
      </Search>
      <Features>
        {features.map(([icon, name]) => (
          <Feature key={name}>
            <Icon name={icon} size={1.5} />
            <TitleXSmall as="h2">{t(`${texts}.features.${name}.title`)}</TitleXSmall>
            <BodyXSmall>{t(`${texts}.features.${name}.description`)}</BodyXSmall>
          </Feature>
        ))}
      </Features>
    </Column>
  )
}

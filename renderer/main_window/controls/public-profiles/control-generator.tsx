import { useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useBegun } from '#renderer/begun'
import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { editorRoute } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { Button } from '#renderer/design-system/buttons'
import { ErrorText } from '#renderer/design-system/content'
import { Checkbox, StyledTextField, Switch } from '#renderer/design-system/fields'
import { StepHeading } from '#renderer/design-system/headings'
import { CircularProgress } from '#renderer/design-system/kit'
import { SearchAutocomplete } from '#renderer/design-system/search'
import { LightSmall, TitleMedium } from '#renderer/design-system/type'
import { pageValues } from '#renderer/messaging'
import { useVisitState } from '#renderer/navigation'
import { spokenLocale } from '#renderer/session'
import { commandTypesDisplay } from '#shared/commands'
import type { ProfileInputKind } from '#shared/devices'
import { publish } from '#shared/events'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 2rem;
  width: 100%;
`

const Step = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  width: 100%;
`

const Kinds = styled.div.attrs({ role: 'group' })`
  display: flex;
  flex-wrap: wrap;
  gap: 1rem 1.5rem;
`

const Outcome = styled.section`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 1rem;
  max-width: 36rem;
  margin: 4rem auto;
  outline: none;
  text-align: center;
`

const kinds: readonly ProfileInputKind[] = ['voice', 'hotkey', 'head', 'expression', 'tilt', 'spoken']

const useInstalledApps = () => {
  const installed = useCurrentDeviceStore((state) => state.installedAppNames)
  useEffect(() => {
    const { installedAppNames, loadInstalledAppNames } = useCurrentDeviceStore.getState()
    if (installedAppNames.length === 0) loadInstalledAppNames()
  }, [])
  return installed
}

/** What stands in the place of the form takes the focus: the button that was pressed is gone. */
const News = ({ title, description, id }: { title: string; description: string; id?: string }) => {
  const { t } = useTranslation()
  const place = useRef<HTMLElement>(null)
  useEffect(() => place.current?.focus(), [])
  return (
    <Outcome ref={place} tabIndex={-1} aria-label={title}>
      {!id && <CircularProgress label={title} />}
      <TitleMedium as="h2">{title}</TitleMedium>
      <LightSmall>{description}</LightSmall>
      {id && <Button to={editorRoute(id)}>{t('common:publicProfiles.generator.done.action')}</Button>}
    </Outcome>
  )
}

/** Has the cloud write app controls for a program, from what the person tells. */
export const ControlGenerator = () => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:publicProfiles.generator.${name}`)
  const kindsId = useId()
  const installed = useInstalledApps()
  const [appName, setAppName] = useBegun('program for new app controls', '')
  const [inputKinds, setInputKinds] = useVisitState<readonly ProfileInputKind[]>('kinds', ['voice'])
  const [description, setDescription] = useBegun('wishes for new app controls', '')
  const [isDefaultBindingsIncluded, setIsDefaultBindingsIncluded] = useState(true)
  const [error, setError] = useState('')
  const [isWaiting, setIsWaiting] = useState(false)
  const [madeId, setMadeId] = useState<string>()

  const generate = async () => {
    if (!appName.trim()) return setError(text('error.app'))
    if (inputKinds.length === 0) return setError(text('error.inputs'))
    setError('')
    setIsWaiting(true)
    const { resultType, data } = await useProfilesStore.getState().generateProfile({
      appName: appName.trim(),
      description,
      inputKinds: [...inputKinds],
      isDefaultBindingsIncluded,
      defaultLocale: spokenLocale(),
      platform: pageValues().processOS,
    })
    setIsWaiting(false)
    if (resultType !== 'Ok' || !data) return setError(text('error.failed'))
    publish('userProfileAdded', { profile: data })
    setMadeId(data.id)
    // Whoever comes back wants other controls.
    setAppName('')
    setDescription('')
  }

  if (madeId)
    return <News key="done" title={text('done.title')} description={text('done.description')} id={madeId} />
  if (isWaiting)
    return <News key="waiting" title={text('waiting.title')} description={text('waiting.description')} />
  return (
    <Column>
      <Step>
        <StepHeading number={1} title={text('app')} />
        <SearchAutocomplete
          aria-label={text('appPlaceholder')}
          placeholder={text('appPlaceholder')}
          fullWidth
          searchHaystack={installed}
          value={appName}
          onChange={(name) => setAppName(name ?? '')}
        />
      </Step>
      <Step>
        <StepHeading number={2} title={text('inputs')} scrollId={kindsId} />
        <Kinds aria-labelledby={kindsId}>
          {kinds.map((kind) => (
            <Checkbox
              key={kind}
              checked={inputKinds.includes(kind)}
              onChange={({ target }) =>
                setInputKinds(
                  target.checked ? [...inputKinds, kind] : inputKinds.filter((other) => other !== kind),
                )
              }
            >
              {t(commandTypesDisplay[kind].title)}
            </Checkbox>
          ))}
        </Kinds>
      </Step>
      <Step>
        <StepHeading number={3} title={text('wishes')} description={text('wishesDescription')} />
        <StyledTextField
          aria-label={text('wishes')}
          helperText={text('wishesExamples')}
          multiline
          minRows={3}
          fullWidth
          value={description}
          onChange={({ target }) => setDescription(target.value)}
        />
      </Step>
      <Switch
        checked={isDefaultBindingsIncluded}
        onChange={({ target }) => setIsDefaultBindingsIncluded(target.checked)}
      >
        {t('common:publicProfiles.defaults')}
      </Switch>
      {error && <ErrorText role="alert">{error}</ErrorText>}
      <Button startIcon="sparkles" onClick={() => void generate()}>
        {text('generate')}
      </Button>
    </Column>
  )
}

import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { Note } from '#renderer/design-system/notices'
import { TinyLabel, TinyValue } from '#renderer/design-system/tiny'
import { DetailSection } from '#renderer/extensions/entries'
import type { AutomateServerState } from '#shared/automation'
import { Example, Facts, KeyBox, Paragraph, Routes, Steps } from '../parts.ts'
import { CopyTextButton } from './copy-text-button.tsx'
import { requestExample } from './request-example.ts'
import { useAutomateHttpServer } from './use-automate-http-server.ts'

const MASKED_KEY = '•'.repeat(28)

const routes = {
  chat: 'POST /v1/chat/completions',
  run: 'POST /v1/runs',
  health: 'GET /health',
  models: 'GET /v1/models',
  modelMode: 'POST /v1/chat/completions · norvanta-model',
  tools: 'GET /v1/automate/tools',
  settings: 'GET · PATCH /v1/settings',
  speech: 'GET /v1/speech/stream',
} as const

const useTexts = () => {
  const { t } = useTranslation()
  return (key: string, values: Readonly<Record<string, number>> = {}): string =>
    t(`common:extensions.automateHttpServer.${key}`, values)
}

const Status = ({ state }: { state: AutomateServerState }) => {
  const text = useTexts()
  const { running, port, preferredPort, endpoint, secureStorageAvailable, error } = state
  return (
    <div>
      <Paragraph>{text('detail')}</Paragraph>
      <Facts role="status">
        {running ? (
          <TinyLabel title={text('running')} icon="check" variant="success" />
        ) : (
          <TinyLabel title={text('stopped')} icon="circle" variant="diminished" />
        )}
        <TinyValue title={text('port')} value={port} />
        <TinyValue title={text('endpoint')} value={endpoint} />
      </Facts>
      {running && port !== preferredPort && (
        <Note tone="warning" title={text('portMovedTitle')}>
          <div>{text('portMoved', { port, preferredPort })}</div>
          <div>{text('moved.key')}</div>
        </Note>
      )}
      {!secureStorageAvailable && <Note tone="error">{text('secureStorageUnavailable')}</Note>}
      {error && <Note tone="error">{error}</Note>}
    </div>
  )
}

const HowToConnect = () => {
  const text = useTexts()
  return (
    <DetailSection title={text('api.title')} description={text('api.description')}>
      <Routes>
        {Object.entries(routes).map(([name, route]) => (
          <div key={name} style={{ display: 'contents' }}>
            <dt>{text(`api.routes.${name}`)}</dt>
            <dd>{route}</dd>
          </div>
        ))}
      </Routes>
      <Steps>
        {['enable', 'copyKey', 'sendRequest', 'readResponse'].map((step) => (
          <li key={step}>{text(`api.steps.${step}`)}</li>
        ))}
      </Steps>
    </DetailSection>
  )
}

/** What people need to connect a program of theirs. The key is hidden until they want to see it. */
export const AutomateHttpServerDetail = () => {
  const text = useTexts()
  const { state, updating, regenerateKey } = useAutomateHttpServer()
  const [isKeyShown, setIsKeyShown] = useState(false)
  const { token, endpoint, secureStorageAvailable } = state
  const shownKey = isKeyShown || !token ? token : MASKED_KEY
  return (
    <>
      <Status state={state} />
      <HowToConnect />
      <DetailSection title={text('key')} description={text('keyDescription')}>
        <KeyBox>
          <code>{shownKey || '—'}</code>
          <EasyButton startIcon={isKeyShown ? 'hide' : 'eye'} onClick={() => setIsKeyShown(!isKeyShown)}>
            {text(isKeyShown ? 'hideKey' : 'showKey')}
          </EasyButton>
          <CopyTextButton text={token} label={text('copyKey')} error={text('copyError')} />
        </KeyBox>
        <EasyButton
          startIcon="history"
          disabled={updating || !secureStorageAvailable}
          onClick={() => void regenerateKey()}
        >
          {text('regenerateKey')}
        </EasyButton>
      </DetailSection>
      <DetailSection
        title={text('example.title')}
        description={text('example.description')}
        end={
          <CopyTextButton
            text={requestExample(endpoint, token)}
            label={text('example.copy')}
            error={text('example.copyError')}
          />
        }
      >
        <Example tabIndex={0}>{requestExample(endpoint, shownKey)}</Example>
      </DetailSection>
      <DetailSection title={text('useCases.title')} description={text('useCases.description')}>
        <Steps as="ul">
          {['localAutomation', 'privateText', 'accessibleInputs', 'testing'].map((idea) => (
            <li key={idea}>{text(`useCases.${idea}`)}</li>
          ))}
        </Steps>
      </DetailSection>
      <DetailSection title={text('security.title')}>
        <Paragraph>{text('security.description')}</Paragraph>
      </DetailSection>
    </>
  )
}

import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Checkbox } from '#renderer/design-system/fields'
import { RowSheet } from '#renderer/design-system/rows'
import { SearchInput } from '#renderer/design-system/search'
import { MixinLines } from '#renderer/design-system/type'
import { DetailSection } from '#renderer/extensions/entries'
import type { McpToolSummary } from '#shared/extensions'
import { chooseTools, enabledToolCount, serverToolTokenTotal } from './tools.ts'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.5rem;

  & > :first-child {
    flex: 1 1 14rem;
  }
`

const Figures = styled.p`
  display: flex;
  flex-wrap: wrap;
  gap: 0.25rem 1rem;
  margin: 0.25rem 0 0.75rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;

  strong {
    color: ${({ theme }) => theme.color.text};
    font-weight: 700;
  }
`

const Row = styled.label<{ $isOff: boolean }>`
  display: flex;
  align-items: center;
  gap: 0.875rem;
  min-height: 3rem;
  padding: 0.5rem 0.875rem;
  color: ${({ theme, $isOff }) => theme.color[$isOff ? 'textBodyLight' : 'text']};
  font-size: 0.8125rem;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  & > span:first-of-type {
    flex: 1;
    min-width: 0;
    overflow-wrap: anywhere;
  }

  strong {
    display: block;
    font-size: 0.875rem;
    font-weight: 600;
  }
`

const Quiet = styled.span`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
`

/** What a server says of its tools may fill pages. */
const Words = styled(Quiet)`
  ${MixinLines(3)}
`

interface McpToolSelectionProps {
  tools: readonly McpToolSummary[]
  disabledTools: readonly string[]
  /** How much the model can hold, in tokens, to compare the tools with. */
  contextWindow?: number
  onChange(disabledTools: readonly string[]): void
}

/** Which tools of a server the assistant may use. */
export const McpToolSelection = ({
  tools,
  disabledTools,
  contextWindow,
  onChange,
}: McpToolSelectionProps) => {
  const { t, i18n } = useTranslation()
  const id = useId()
  const [search, setSearch] = useState('')
  const text = search.trim().toLowerCase()
  const found = tools.filter(({ name, description }) =>
    [name, description].some((part) => part.toLowerCase().includes(text)),
  )
  const number = (value: number) => value.toLocaleString(i18n.language)
  const server = { cachedTools: tools, disabledTools }
  const tokens = serverToolTokenTotal(server, { onlyEnabled: true })
  const allTokens = serverToolTokenTotal(server)
  const choose = (chosen: readonly McpToolSummary[], isOn: boolean) =>
    onChange(
      chooseTools(
        disabledTools,
        chosen.map(({ name }) => name),
        isOn,
      ),
    )
  return (
    <DetailSection title={t('common:mcp.tools.label')} description={t('common:mcp.tools.help')}>
      <Line>
        <SearchInput
          size="small"
          label={t('common:mcp.tools.searchPlaceholder')}
          value={search}
          onChange={({ target }) => setSearch(target.value)}
          onClear={() => setSearch('')}
        />
        <EasyButton $color="text" onClick={() => choose(found, true)}>
          {t(text ? 'common:mcp.tools.enableSelected' : 'common:mcp.tools.enableAll')}
        </EasyButton>
        <EasyButton $color="text" onClick={() => choose(found, false)}>
          {t(text ? 'common:mcp.tools.disableSelected' : 'common:mcp.tools.disableAll')}
        </EasyButton>
      </Line>
      <Figures>
        <span>
          <strong>
            {enabledToolCount(server)}/{tools.length}
          </strong>{' '}
          {t('common:mcp.tools.label')}
        </span>
        <span>
          <strong>~{number(tokens)}</strong> {t('common:mcp.tools.tokensLabel')}
        </span>
        {contextWindow && (
          <span>
            <strong>~{Math.round((tokens / contextWindow) * 100)} %</strong>{' '}
            {t('common:mcp.tools.contextLabel')}
          </span>
        )}
        {allTokens !== tokens && (
          <span>
            <strong>~{number(allTokens)}</strong> {t('common:mcp.tools.allToolsLabel')}
          </span>
        )}
      </Figures>
      {found.length > 0 ? (
        <RowSheet>
          {found.map((tool) => {
            const isOn = !disabledTools.includes(tool.name)
            return (
              <Row key={tool.name} $isOff={!isOn}>
                <Checkbox
                  aria-labelledby={`${id}-${tool.name}`}
                  aria-describedby={`${id}-${tool.name}-words`}
                  checked={isOn}
                  onChange={({ target }) => choose([tool], target.checked)}
                />
                <span>
                  <strong id={`${id}-${tool.name}`}>{tool.name}</strong>
                  <Words id={`${id}-${tool.name}-words`}>{tool.description}</Words>
                </span>
                <Quiet>{t('common:mcp.tools.tokens', { tokens: number(tool.tokenEstimate) })}</Quiet>
              </Row>
            )
          })}
        </RowSheet>
      ) : (
        <Quiet>{t('common:noResultsSearch')}</Quiet>
      )}
    </DetailSection>
  )
}

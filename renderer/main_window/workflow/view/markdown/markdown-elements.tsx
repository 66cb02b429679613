import { type ComponentProps, type ReactNode, use } from 'react'
import type { Components, ExtraProps } from 'react-markdown'
import { css, styled } from 'styled-components'
import { useScrollArea } from '#renderer/design-system/hooks'
import { nodeText } from '#renderer/design-system/markdown'
import { HelpLinkContext } from '#renderer/navigation'
import { HELP_LINK_SCHEME, parseHelpLink } from '#shared/help-links'
import { isWebAddress, trimSentencePunctuationFromUrl } from '#shared/lib'
import { splitUrls } from '../../run-data/index.ts'

const Anchor = styled.a<{ $isBare: boolean }>`
  ${({ $isBare }) =>
    $isBare &&
    css`
      display: inline-block;
      max-width: min(100%, 48ch);
      overflow: hidden;
      text-overflow: ellipsis;
      vertical-align: bottom;
      white-space: nowrap;
    `}
`

/** A page of the web, in the person's own browser. */
const WebLink = ({ address, children }: { address: string; children: ReactNode }) => (
  <Anchor
    $isBare={nodeText(children) === address}
    href={address}
    title={address}
    target="_blank"
    rel="noopener noreferrer"
  >
    {children}
  </Anchor>
)

const AnswerLink = ({ href = '', children }: ComponentProps<'a'>) => {
  const showTarget = use(HelpLinkContext)
  if (href.startsWith(HELP_LINK_SCHEME)) {
    const target = parseHelpLink(href)
    return target && showTarget ? showTarget(target) : children
  }
  const address = trimSentencePunctuationFromUrl(href)
  // Other addresses would be pages of the application, or programs of the system.
  return isWebAddress(address) ? <WebLink address={address}>{children}</WebLink> : children
}

/** A picture would be fetched without being asked for, and its address can carry away what the assistant has read. */
const PictureLink = ({ src, alt }: ComponentProps<'img'>) =>
  typeof src === 'string' && isWebAddress(src) ? <WebLink address={src}>{alt || src}</WebLink> : alt

const Targets = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
  margin-block: 0.5rem;
`

type Child = NonNullable<ExtraProps['node']>['children'][number]

const isHelpLink = (child: Child): boolean =>
  child.type === 'element' &&
  child.tagName === 'a' &&
  String(child.properties.href).startsWith(HELP_LINK_SCHEME)

const isBlank = (child: Child): boolean => child.type === 'text' && !child.value.trim()

const Paragraph = ({ node, ...rest }: ComponentProps<'p'> & ExtraProps) => {
  const { children = [] } = node ?? {}
  const isOfTargets =
    children.some(isHelpLink) && children.every((child) => isHelpLink(child) || isBlank(child))
  return use(HelpLinkContext) && isOfTargets ? <Targets>{rest.children}</Targets> : <p {...rest} />
}

const Code = ({ className = '', children }: ComponentProps<'code'>) => (
  <code className={className}>
    {className.includes('language-json') && typeof children === 'string'
      ? splitUrls(children).map(({ text, url }, index) =>
          url ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: The parts of a text have no other name.
            <WebLink key={index} address={url}>
              {url}
            </WebLink>
          ) : (
            text
          ),
        )
      : children}
  </code>
)

/** Wide tables scroll by themselves. A word in them is broken only when a column has no room for it. */
const Wide = styled.div`
  max-width: 100%;
  margin-bottom: 0.5rem;
  overflow-x: auto;

  table {
    width: max-content;
    min-width: 100%;
  }

  :is(th, td) {
    overflow-wrap: break-word;
    word-break: normal;
  }
`

const Table = ({ children }: ComponentProps<'table'>) => (
  <Wide {...useScrollArea<HTMLDivElement>()}>
    <table>{children}</table>
  </Wide>
)

const CodeBlock = ({ children }: ComponentProps<'pre'>) => (
  <pre {...useScrollArea<HTMLPreElement>()}>{children}</pre>
)

export const answerElements: Components = {
  a: ({ node: _, ...rest }) => <AnswerLink {...rest} />,
  code: ({ node: _, ...rest }) => <Code {...rest} />,
  img: ({ node: _, ...rest }) => <PictureLink {...rest} />,
  p: Paragraph,
  pre: ({ node: _, ...rest }) => <CodeBlock {...rest} />,
  table: ({ node: _, ...rest }) => <Table {...rest} />,
}

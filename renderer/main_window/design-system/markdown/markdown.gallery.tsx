import Markdown from 'react-markdown'
import { styled } from 'styled-components'
import {
  MarkdownRenderer,
  markdownElements,
  StyledMarkdownContainer,
  WorkflowMarkdownContent,
} from '#renderer/design-system/markdown'
import { useSampleTexts } from '#renderer/testing'

const useArticle = () => {
  const { title, name, sentence, paragraph, action } = useSampleTexts()
  return `# ${title}

${paragraph}

## ${name}

${sentence} **${action}**, _${name}_ \`open mail\` [example.com](https://example.com)

### ${action}

- ${name}
- ${action}

#### ${name}

> ${sentence}

\`\`\`
open mail and read the last message, then answer it with the words that I say next, and send it to everybody
\`\`\`

---

1. ${name}
2. ${action}
`
}

const Column = styled.div`
  width: 100%;
  max-width: 44rem;
`

export const Description = () => (
  <Column>
    <MarkdownRenderer>{useArticle()}</MarkdownRenderer>
  </Column>
)

export const Article = () => (
  <Column>
    <StyledMarkdownContainer>
      <Markdown components={markdownElements}>{useArticle()}</Markdown>
    </StyledMarkdownContainer>
  </Column>
)

export const Answer = () => {
  const { name, action } = useSampleTexts()
  return (
    <Column>
      <WorkflowMarkdownContent>
        <Markdown components={markdownElements}>{useArticle()}</Markdown>
        <table>
          <thead>
            <tr>
              <th>{name}</th>
              <th>{action}</th>
            </tr>
          </thead>
          <tbody>
            <tr>
              <td>{action}</td>
              <td>{name}</td>
            </tr>
          </tbody>
        </table>
      </WorkflowMarkdownContent>
    </Column>
  )
}

import { styled } from 'styled-components'

const Texts = styled.div`
  display: grid;
  gap: 0.5rem;

  p {
    margin: 0;
  }
`

export const StepTexts = ({ id, texts }: { id: string; texts: readonly string[] }) => (
  <Texts id={id}>
    {texts.map((text) => (
      <p key={text}>{text}</p>
    ))}
  </Texts>
)

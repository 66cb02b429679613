import { styled } from 'styled-components'

const Text = styled.div`
  overflow-wrap: anywhere;
  white-space: pre-wrap;
`

/** One part of a long text. It is laid out when it comes into sight, as a model can write very much. */
const Part = styled.div`
  &:not(:only-child) {
    content-visibility: auto;
    contain-intrinsic-height: auto 30rem;
  }
`

/** Whole lines where they are short enough, else whole words. */
const parts = /.{1,5000}(?:\n|$)|.{1,5000}(?:\s|$)|.{1,5000}/gsu

/** A text that isn't read as Markdown. */
export const AsWritten = ({ text }: { text: string }) => (
  <Text>
    {text.match(parts)?.map((part, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two parts may be the same
      <Part key={index}>{part}</Part>
    ))}
  </Text>
)

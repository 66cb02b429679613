import { Component, type ReactNode, Suspense } from 'react'

interface SeparatePartProps {
  children: ReactNode
}

/** A part of a page that comes when it is ready. If it fails, the others stay, and only its own place is empty. */
export class SeparatePart extends Component<SeparatePartProps, { readonly hasFailed: boolean }> {
  override readonly state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown) {
    console.error('A part of the page failed:', error)
  }

  override render() {
    return !this.state.hasFailed && <Suspense>{this.props.children}</Suspense>
  }
}

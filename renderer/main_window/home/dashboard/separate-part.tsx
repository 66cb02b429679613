import { Component, type ComponentType, lazy, type ReactNode, Suspense } from 'react'

class Boundary extends Component<{ children: ReactNode }, { readonly hasFailed: boolean }> {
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

/** Makes a part of a page that comes when it is ready. If it fails, the others stay, and only its own place is empty. */
export const separatePart = <Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> => {
  const Part: ComponentType<Props> = lazy(async () => ({ default: await load() }))
  return (props) => (
    <Boundary>
      <Part {...props} />
    </Boundary>
  )
}

import { Component, type ReactNode } from 'react';
import { useLocation } from 'react-router';
import { Failure } from './Failure.tsx';
import { NotFetched } from './lazyScreen.tsx';

export interface ErrorBoundaryProps {
  /** Shown in place of a part that failed to render; null shows nothing. */
  fallback?: ReactNode;
  /** A new value makes the part try again. */
  resetKey?: string;
  children: ReactNode;
}

/**
 * An error while rendering one part leaves the rest of the page intact. A part whose code could not be
 * fetched appears as soon as it has arrived.
 */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    if (error instanceof NotFetched) error.arrival().then(() => this.setState({ failed: false }));
  }

  override componentDidUpdate(previous: ErrorBoundaryProps) {
    if (this.state.failed && previous.resetKey !== this.props.resetKey) {
      this.setState({ failed: false });
    }
  }

  override render() {
    const { fallback = <Failure>This part could not be shown.</Failure>, children } = this.props;
    return this.state.failed ? fallback : children;
  }
}

/** The error boundary of a whole page: the shell stays, and another path tries again. */
export function PageErrorBoundary({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const reload = { label: 'Reload', run: () => window.location.reload() };
  return (
    <ErrorBoundary
      resetKey={pathname}
      fallback={<Failure action={reload}>This page could not be shown.</Failure>}
    >
      {children}
    </ErrorBoundary>
  );
}

import { Component, type ReactNode } from 'react';
import { useLocation } from 'react-router';
import { Failure } from './Failure.tsx';

export interface ErrorBoundaryProps {
  /** Stands in place of a part that could not be drawn; with null, nothing does. */
  fallback?: ReactNode;
  /** Another value gives the part another try. */
  resetKey?: string;
  children: ReactNode;
}

/** Keeps what goes wrong while one part is drawn from taking the rest of the page with it. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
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

/** The boundary around a whole page: the shell stays, and another path gets another try. */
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

import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

interface Props {
  readonly children?: ReactNode;
}

/** Keeps a failure to draw to the part that it wraps: the failure is reported and nothing is shown in its place. */
export class ErrorBoundary extends Component<Props, { readonly hasError: boolean }> {
  override state = { hasError: false };

  static getDerivedStateFromError() {
    return { hasError: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    ErrorTracker.logError(error, { boundary: true, ...(componentStack && { componentStack }) });
  }

  override render() {
    return this.state.hasError ? null : this.props.children;
  }
}
